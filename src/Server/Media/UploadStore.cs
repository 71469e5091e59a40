namespace Vesk.Server;

/// <summary>The files that learners send. Each is received aside and then renamed, so a link never shows half a file.</summary>
sealed class UploadStore
{
    readonly string folder;
    readonly string incoming;

    public UploadStore(string dataFolder)
    {
        folder = Directory.CreateDirectory(Path.Combine(dataFolder, "uploads")).FullName;
        incoming = Directory.CreateDirectory(Path.Combine(dataFolder, "incoming")).FullName;
        Array.ForEach(Directory.GetFiles(incoming), File.Delete);
    }

    public static string AddressOf(string key) => $"/uploads/{key}";

    /// <summary>Tells the kind of a file from its first bytes; its name proves nothing.</summary>
    public static FileKind? Recognise(string path)
    {
        Span<byte> head = stackalloc byte[8];
        using var file = File.OpenRead(path);
        return head[..file.ReadAtLeast(head, head.Length, throwOnEndOfStream: false)] switch
        {
            [0x89, (byte)'P', (byte)'N', (byte)'G', ..] => FileKind.Png,
            [0xFF, 0xD8, 0xFF, ..] => FileKind.Jpeg,
            [(byte)'G', (byte)'I', (byte)'F', (byte)'8', ..] => FileKind.Gif,
            [(byte)'I', (byte)'D', (byte)'3', ..] or [0xFF, >= 0xE0, ..] => FileKind.Mp3,
            [_, _, _, _, (byte)'f', (byte)'t', (byte)'y', (byte)'p'] => FileKind.Mp4,
            _ => null,
        };
    }

    /// <summary>The kind of the request's file, which must be one of those given and within the limit.</summary>
    public static FileKind Check(Request request, long maxBytes, params FileKind[] kinds)
    {
        var path = request.FilePath ?? throw Refusal.BadRequest("The file part is missing.");
        return new FileInfo(path).Length <= maxBytes && Recognise(path) is { } kind && kinds.Contains(kind)
            ? kind
            : throw new Refusal(ErrorCodes.BadFile, "The file is too large or of a wrong kind.");
    }

    public string NewIncomingPath() => Path.Combine(incoming, Ids.New());

    public string PathOf(string key) => Path.Combine(folder, key);

    /// <summary>Takes over the request's file and returns its address.</summary>
    public string Keep(Call call, string key)
    {
        if (call.Sql.Run($"insert or ignore into uploads values ({key}, {call.Learner.Id}, {call.Now})") == 0)
            throw Refusal.AlreadyDone("A file of this name exists.");

        // A file without a row is left over from a request that was never acknowledged.
        File.Move(call.Request.FilePath!, PathOf(key), overwrite: true);
        call.KeptFile = PathOf(key);
        return AddressOf(key);
    }

    /// <summary>Does nothing if the address is not one of a file that the learner has sent.</summary>
    public void Remove(Call call, string address)
    {
        var key = address.Split('/')[^1];
        if (call.Sql.Run($"delete from uploads where key = {key} and learner = {call.Learner.Id}") > 0)
            call.ObsoleteFiles.Add(PathOf(key));
    }

    /// <summary>Deletes what the server had no more time for.</summary>
    public void DeleteObsolete(Sql sql)
    {
        sql.Rows<string>($"select key from obsolete_uploads except select key from uploads")
            .ForEach(key => File.Delete(PathOf(key)));
        sql.Run($"delete from obsolete_uploads");
    }
}

/// <summary>A kind of file that learners may upload.</summary>
sealed record FileKind(string Extension, string ContentType)
{
    public static readonly FileKind Png = new(".png", "image/png");
    public static readonly FileKind Jpeg = new(".jpg", "image/jpeg");
    public static readonly FileKind Gif = new(".gif", "image/gif");
    public static readonly FileKind Mp3 = new(".mp3", "audio/mpeg");
    public static readonly FileKind Mp4 = new(".mp4", "video/mp4");
}
