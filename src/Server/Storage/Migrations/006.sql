-- What learners have asked for of the play money that their friends brought them.
create table cash_outs (
    learner text not null references learners on delete cascade,
    amount integer not null,
    account text not null,
    name text not null,
    time integer not null
);
