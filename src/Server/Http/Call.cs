using System.Diagnostics.CodeAnalysis;

namespace Vesk.Server;

/// <summary>What an operation works with: the request, the caller, and the server's state inside one transaction.</summary>
sealed class Call(Backend backend, Request request, Sql? sql)
{
    public Backend Backend => backend;

    public Request Request => request;

    public Worlds Worlds => backend.Worlds;

    public Sql Sql => sql ?? throw new InvalidOperationException("This operation must answer from memory.");

    public DateTimeOffset Now { get; } = backend.Clock.Now;

    public DateOnly Today => DateOnly.FromDateTime(Now.DateTime);

    /// <summary>The owner of the session.</summary>
    public Learner Learner
    {
        get => field ?? throw new InvalidOperationException("This operation is open to callers without a session.");
        set;
    }

    /// <summary>They are deleted once the operation's changes are kept, since that can't be undone.</summary>
    public List<string> ObsoleteFiles { get; } = [];

    /// <summary>Where the operation has put the request's file.</summary>
    public string? KeptFile { get; set; }

    /// <summary>The world of the request's instrument; the guitar's while none has been chosen.</summary>
    public World World => request["instrumentName"] is { } name && !IsNull(name)
        ? Worlds.Find(name) ?? throw Refusal.BadRequest("There is no such instrument.")
        : Worlds.Find(request.Common.GetValueOrDefault("instrumentName", "")) ?? Worlds.All[0];

    /// <summary>The request's grade; the primary one if it names none, or one that the instrument doesn't have.</summary>
    public Grade Grade => World.GradeOrPrimary(request["degree"]);

    /// <summary>A text in the wording of the request's region.</summary>
    public string Say(Phrase phrase) => phrase.In(request.Region);

    /// <summary>Completes an address on this server. They are stored without the origin, since the port may change.</summary>
    public string Link(string address) => address.StartsWith('/') ? backend.Origin + address : address;

    /// <summary>Refuses the request if a thing that it names has no owner, since it doesn't exist, or another one.</summary>
    public void RequireOwn([NotNull] string? owner, string thing)
    {
        if (owner is null)
            throw Refusal.NotFound(thing);
        if (owner != Learner.Id)
            throw Refusal.Forbidden($"This is another learner's {thing}.");
    }

    /// <summary>Puts the request's file back where it came from, since the operation's changes are not kept.</summary>
    public void ReturnFile()
    {
        if (KeptFile is not null)
            File.Move(KeptFile, Request.FilePath!);
        KeptFile = null;
    }

    static bool IsNull(string name) => name.Equals("Null", StringComparison.OrdinalIgnoreCase);
}
