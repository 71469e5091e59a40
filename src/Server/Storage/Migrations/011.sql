-- Times are milliseconds since 1970; days are local dates, written yyyy-MM-dd.
-- Balances, best scores, open courses, levels, plan days and quest progress are computed, never stored.

-- Letter for letter as in every file there is: DataCopies.HaveOtherTables takes another wording for damage.
create table learners (
    id text primary key,
    vesk_id text not null unique,
    nickname text not null,
    avatar text not null,
    region text not null,
    sex text not null default '',
    province text not null default '',
    created integer not null,
    nickname_day text,
    nickname_changes integer not null default 0
, avatar_frame integer not null default 0);

create table identities (
    platform text not null,
    id text not null,
    learner text not null references learners on delete cascade,
    primary key (platform, id)
);
create index identities_by_learner on identities (learner);

-- The accounts and phones that stand in for those of the outside world. They outlive the learners who use them.
create table social_accounts (platform text not null, id text not null, primary key (platform, id));
create table phones (number text primary key, device text not null);
create table sms_codes (number text primary key, hash text not null, sent integer not null, tries integer not null);
create table sms_messages (device text not null, number text not null, text text not null, time integer not null);

create table sessions (
    token_hash text primary key,
    learner text not null references learners on delete cascade,
    installation text not null,
    ended integer
);
create index sessions_by_learner on sessions (learner);

create table handled_requests (id blob primary key, status integer not null, body blob not null, time integer not null);

-- Sets of things that a learner has done once: guide steps, favourites, likes, read mails, check-ins and the like.
create table marks (
    learner text not null references learners on delete cascade,
    kind text not null,
    key text not null,
    value text not null,
    time integer not null,
    primary key (learner, kind, key)
);
create index marks_by_key on marks (kind, key);

create table runs (
    learner text not null references learners on delete cascade,
    lesson text not null,
    instrument text not null,
    study_map text,
    kind text not null,
    score real not null,
    pitch real not null,
    rhythm real not null,
    progress real not null,
    duration real not null,
    cells integer not null,
    day text not null,
    time integer not null
);
create index runs_by_learner on runs (learner, lesson, score, cells);
create index runs_by_lesson on runs (lesson, learner, score);
create index runs_by_day on runs (learner, day);

create table practice_starts (
    learner text not null references learners on delete cascade,
    lesson text not null,
    count integer not null,
    time integer not null
);
create index practice_starts_by_lesson on practice_starts (lesson);

create table active_time (
    learner text not null references learners on delete cascade,
    instrument text not null,
    lesson text,
    mode text not null,
    started text,
    seconds real not null,
    day text not null,
    time integer not null
);
create index active_time_by_day on active_time (learner, day);

create table ledger (
    learner text not null references learners on delete cascade,
    currency text not null,
    amount integer not null,
    cause text not null,
    cause_id text not null,
    time integer not null,
    primary key (learner, currency, cause, cause_id)
);

create table quests (
    id text primary key,
    learner text not null references learners on delete cascade,
    day text not null,
    slot integer not null,
    template text not null,
    -- What the learner had achieved that day when the quest replaced another; it counts on from there.
    head_start integer not null,
    is_replacement integer not null,
    unique (learner, day, slot)
);

create table shares (
    learner text not null references learners on delete cascade,
    lesson text,
    target text not null,
    day text not null,
    time integer not null
);

-- A code that can be used only once stays used when its user's account is deleted.
create table coupon_uses (code text not null, learner text references learners on delete set null, time integer not null);

create table orders (
    id text primary key,
    number text not null unique,
    learner text not null references learners on delete cascade,
    product text not null,
    price integer not null,
    coupon text,
    time integer not null
);

create table uploads (key text primary key, learner text not null references learners on delete cascade, time integer not null);

create table last_words (
    learner text not null references learners on delete cascade,
    lesson text not null,
    progress text not null,
    kind text not null,
    text text not null,
    is_approved integer not null,
    time integer not null
);

create table device_delays (learner text not null references learners on delete cascade, amount real not null, time integer not null);

-- Here the learner is only what the sender claimed.
create table logs (id text primary key, type text not null, learner text, fields text not null, time integer not null);
create table feedback (learner text, fields text not null, time integer not null);

create index orders_by_learner on orders (learner, product);

-- What an order of gifts has beyond its row in orders, whose price is the freight.
create table gift_orders (
    id text primary key references orders on delete cascade,
    status text not null,
    region text not null,
    provider text,
    token_hash text unique,
    token_end integer
);

create view whole_gift_orders as
select id, number, learner, price, status, region, token_hash, token_end from gift_orders join orders using (id);

create table gift_order_items (
    id text not null references gift_orders on delete cascade,
    gift text not null,
    title text not null,
    biscuits integer not null,
    primary key (id, gift)
);

-- Counted apart from the orders, so that deleting an account puts nothing back on the shelf.
create table gifts_taken (gift text primary key, count integer not null);

create table addresses (id text primary key references orders on delete cascade, fields text not null);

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

-- What the server has to tell whoever opens the app next, in both wordings.
create table notices (id text primary key, simplified text not null, traditional text not null);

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

-- What learners have asked for of the play money that their friends brought them.
create table cash_outs (
    learner text not null references learners on delete cascade,
    amount integer not null,
    account text not null,
    name text not null,
    time integer not null
);

-- The boards add up all runs of an instrument, or those of a week.
create index runs_by_instrument on runs (instrument, day, lesson, learner, cells);

-- A file goes once its row has gone for good. Should the server end in between, the next start finds it here.
create table obsolete_uploads (key text primary key);

create trigger upload_deleted after delete on uploads begin
    insert or ignore into obsolete_uploads values (old.key);
end;
