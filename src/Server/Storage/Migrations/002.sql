-- Avatar frames, the gift exchange, and addresses.

alter table learners add column avatar_frame integer not null default 0;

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
