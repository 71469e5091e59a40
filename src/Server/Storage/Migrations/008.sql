-- A pause of any length ends no session, so nobody asks any more when one was last used.
alter table sessions drop column last_used;
