using Microsoft.Data.Sqlite;
using static SQLitePCL.raw;

namespace Vesk.Server;

/// <summary>Tells a full disk from other failures.</summary>
static class FullDisk
{
    /// <summary>Bytes that SQLite needs beside its file. Without that it reports any kind of error.</summary>
    const long LeastRoom = 64 * 1024;

    public static bool HasCaused(Exception error, string dataFolder) => error switch
    {
        IOException failure => DiskFault.IsFull(failure),
        SqliteException { SqliteErrorCode: SQLITE_FULL } => true,
        SqliteException { SqliteErrorCode: SQLITE_IOERR or SQLITE_CANTOPEN } =>
            DiskRoom.For(dataFolder) < LeastRoom,
        _ => false,
    };
}
