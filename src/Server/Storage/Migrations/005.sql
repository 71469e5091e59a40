-- Codes with which learners bring friends. One without a campaign is for the referral.
create table invitations (
    code text primary key,
    learner text not null references learners on delete cascade,
    campaign text not null,
    unique (learner, campaign)
);

-- A friend still counts when their account is deleted.
create table friends (
    code text not null references invitations on delete cascade,
    learner text references learners on delete set null,
    time integer not null
);
create index friends_by_code on friends (code);

-- What the page of a shared recording shows.
create table shared_recordings (
    token text primary key,
    learner text not null references learners on delete cascade,
    lesson text not null,
    audio text not null references uploads on delete cascade,
    image text not null references uploads on delete cascade,
    region text not null,
    time integer not null
);
