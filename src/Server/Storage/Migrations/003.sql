-- The tags that learners have put into the song book's menus. They stay until the day is over.
create table song_menus (
    learner text not null references learners on delete cascade,
    instrument text not null,
    place integer not null,
    tag text not null,
    day text not null,
    primary key (learner, instrument, place)
);

-- Without the time that songs took to load.
create view practice_time as select * from active_time where mode in ('Performance', 'Practice', 'Tablature');
