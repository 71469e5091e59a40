namespace Vesk.Server;

/// <summary>Brings a data file up to date with the numbered scripts in the folder of the same name.</summary>
static class Migrations
{
    /// <summary>The number of the script that makes all tables.</summary>
    const int First = 11;

    public static void Apply(Sql sql, string path)
    {
        var version = sql.First<int>($"pragma user_version");
        if (version > 0 && Script(version) is null)
            throw new InvalidDataException($"{path} was written by another version of the server.");

        if (version > 0 && Script(version + 1) is not null)
        {
            var copy = $"{path}.version-{version}";
            File.Delete(copy);
            OwnerOnly.Touch(copy);
            sql.Run($"vacuum into {copy}");
        }

        Run(sql, version, int.MaxValue);
    }

    /// <summary>Makes the tables of an earlier version, or of the present one, in an empty file.</summary>
    public static void Begin(Sql sql, int version) => Run(sql, 0, version);

    static void Run(Sql sql, int version, int last)
    {
        for (var next = Math.Max(version + 1, First); next <= last && Script(next) is { } script; next++)
            sql.RunScript($"begin; {script}; pragma user_version = {next}; commit");
    }

    static string? Script(int version)
    {
        using var stream = typeof(Migrations).Assembly.GetManifestResourceStream($"{version:000}.sql");
        return stream is null ? null : new StreamReader(stream).ReadToEnd();
    }
}
