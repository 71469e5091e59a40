-- What the server has to tell whoever opens the app next, in both wordings.
create table notices (id text primary key, simplified text not null, traditional text not null);
