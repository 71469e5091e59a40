-- A file goes once its row has gone for good. Should the server end in between, the next start finds it here.
create table obsolete_uploads (key text primary key);

create trigger upload_deleted after delete on uploads begin
    insert or ignore into obsolete_uploads values (old.key);
end;
