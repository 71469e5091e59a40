namespace Vesk.Server;

/// <summary>Brings a data file up to date with the numbered scripts in the folder of the same name.</summary>
static class Migrations
{
    public static void Apply(Sql sql, string path)
    {
        var version = sql.First<int>($"pragma user_version");
        if (version > 0 && Script(version) is null)
            throw new InvalidDataException($"{path} was written by a newer server.");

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
        for (; version < last && Script(version + 1) is { } script; version++)
            sql.RunScript($"begin; {script}; pragma user_version = {version + 1}; commit");
    }

    static string? Script(int version)
    {
        using var stream = typeof(Migrations).Assembly.GetManifestResourceStream($"{version:000}.sql");
        return stream is null ? null : new StreamReader(stream).ReadToEnd();
    }
}
