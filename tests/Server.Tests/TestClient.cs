/*
 * Plays the app towards the server in tests, with the same headers, encryption and sign-in. The
 * calls by path go through Build, which makes the request from the current properties, and Send,
 * which returns an Answer; the extension methods at the end then read its JSON. SignIn comes first
 * for anything that needs a user: it sets wrappedKey, from which point requests to the game server
 * and warehouse are encrypted, and then Token and UserId. Region, Instrument, Degree, Time and
 * Token are read as each request is built, so a change takes effect with the next one.
 */
using System.Text;
using System.Text.Json.Nodes;
using Vesk.Protocol;

namespace Vesk.Server.Tests;

/// <summary>One installation of the app, as far as the server can tell. Fields are given as anonymous objects.</summary>
/// <param name="dataFolder">That of the server, where the client finds it as the app does.</param>
public sealed class TestClient(string dataFolder) : IDisposable
{
    static readonly Uri Address = new("http://127.0.0.1");

    /// <summary>
    /// Connections are opened by ServerDoor from the data folder, so the host in Address only
    /// completes the URI and does not decide where a request goes. The proxy is off so that system
    /// settings cannot come between.
    /// </summary>
    readonly HttpClient http = new(new SocketsHttpHandler
    {
        UseProxy = false, ConnectCallback = async (_, cancel) => await new ServerDoor(dataFolder).ConnectAsync(cancel),
    });

    /// <summary>
    /// One key serves the whole life of the client, since wrappedKey is made from it at sign-in and
    /// sent with each encrypted request.
    /// </summary>
    readonly RequestCipher cipher = RequestCipher.CreateRandom();
    readonly string installation = Ids.New();
    /// <summary>
    /// Null until SignIn, which Build takes to mean that requests go out in plain form.
    /// </summary>
    string? wrappedKey;

    public string VisitorId { get; init; } = Ids.New();

    public string Device { get; init; } = Ids.New();

    public string Region { get; set; } = "CN";

    public string Instrument { get; set; } = "Guitar";

    public string Degree { get; set; } = "Primary";

    public string? Token { get; set; }

    /// <summary>When the learner did what is reported next.</summary>
    public DateTimeOffset? Time { get; set; }

    public string UserId { get; private set; } = "";

    /// <summary>Fetches the public key, after which requests are encrypted, and signs in as a visitor.</summary>
    public TestClient SignIn()
    {
        // The request for the public key is built before wrappedKey is set, so on a first sign-in
        // it goes out unencrypted; the login after it is encrypted.
        wrappedKey = KeyWrap.Wrap(Get("user/getRSAPublicKey").Text("publicKey"), cipher.Key);
        return Use(Get("user/login/visitor", new { visitorId = VisitorId }));
    }

    public TestClient Use(JsonNode signInReply)
    {
        // Has to be set before Profile is called, which sends it both as a field and in the
        // header.
        Token = signInReply.Text("token");
        UserId = Profile().Text("_id");
        return this;
    }

    public JsonNode Profile() => Get("user/profile", new { token = Token, requestLodId = true });

    /// <summary>A path without a leading slash is one of the game server's, or of the warehouse if it says so.</summary>
    public JsonNode Get(string path, object? fields = null) => Send(Build(HttpMethod.Get, path, fields)).Payload;

    /// <summary>
    /// Reads Payload and so throws on any status but 200; tests that expect a refusal use TryPost
    /// and look at Code.
    /// </summary>
    public JsonNode Post(string path, object? fields = null) => Send(Build(HttpMethod.Post, path, fields)).Payload;

    /// <summary>
    /// Passing the same requestId twice imitates a request that the app repeats.
    /// </summary>
    public Answer TryGet(string path, object? fields = null, string? requestId = null) =>
        Send(Build(HttpMethod.Get, path, fields, requestId));

    public Answer TryPost(string path, object? fields = null, string? requestId = null) =>
        Send(Build(HttpMethod.Post, path, fields, requestId));

    public Answer Upload(string path, byte[] file, object? fields = null)
    {
        // Built without fields, because the form below replaces the content and carries them
        // itself.
        var request = Build(HttpMethod.Post, path, null);
        var form = new MultipartFormDataContent { { new ByteArrayContent(file), "file", "file" } };
        foreach (var (name, value) in FieldsOf(fields))
            form.Add(new StringContent(value), name);

        // The form is sent in plain, so the header with the wrapped key must not announce an
        // encrypted body. Removing it does nothing if the client has not signed in.
        request.Headers.Remove(Headers.Key);
        request.Content = form;
        return Send(request);
    }

    /// <summary>
    /// Sends the link as it was given, without token or common headers. It may be relative, as Send
    /// completes it.
    /// </summary>
    public Answer Fetch(string link) => Send(new HttpRequestMessage(HttpMethod.Get, link));

    public HttpRequestMessage Build(HttpMethod method, string path, object? fields = null, string? requestId = null)
    {
        var values = FieldsOf(fields);
        // A path with a leading slash stays in plain form even after sign-in.
        var isEncrypted = wrappedKey is not null && !path.StartsWith('/');
        // For example, "user/profile" becomes "/game/user/profile", a path under "warehouse/" gets
        // "/store/" in front, and "/x" stays "/x".
        var target = path.StartsWith('/') ? path : path.StartsWith("warehouse/") ? $"/store/{path}" : $"/game/{path}";
        var request = method == HttpMethod.Get
            ? new HttpRequestMessage(method, $"{target}?{(isEncrypted ? cipher.SealQuery(values) : Fields.ToQuery(values))}")
            : new HttpRequestMessage(method, target)
            {
                Content = isEncrypted ? new StringContent(cipher.SealBody(values)) : new FormUrlEncodedContent(values),
            };
        request.Headers.Add(
            Headers.CommonParameters, $"deviceId={Device}&deviceModel=Desk&installSerial={installation}&region={Region}");
        request.Headers.Add(Headers.RequestId, requestId ?? Headers.NewRequestId());
        // Left out unless a test sets Time; the "O" format keeps the fraction of the second and
        // the offset.
        if (Time is { } time)
            request.Headers.Add(Headers.Time, $"{time:O}");
        if (Token is not null)
            request.Headers.Add(Headers.Authorization, Headers.BearerPrefix + Token);

        if (isEncrypted)
        {
            request.Headers.Add(Headers.Key, wrappedKey);
            request.Headers.Add(Headers.Iv, cipher.Iv);
        }

        return request;
    }

    public Answer Send(HttpRequestMessage request)
    {
        // Completes a relative address and leaves an absolute one as it is.
        request.RequestUri = new Uri(Address, request.RequestUri!);
        using var response = http.Send(request);
        using var body = new MemoryStream();
        // The body is copied in full before the response is disposed, so the Answer can be read at
        // any time later.
        response.Content.ReadAsStream().CopyTo(body);
        return new Answer((int)response.StatusCode, body.ToArray(), response.Content.Headers.ContentType?.MediaType);
    }

    /// <summary>
    /// Takes two requests: the list of maps to find the id by name, then the map itself. Single
    /// throws on an unknown or repeated name.
    /// </summary>
    public JsonNode Map(string name) =>
        Get(
            "course/listByMapIdWithUnlock",
            new { mapId = Get("map/list").List("maps").Single(map => map.Text("name") == name).Text("_id") });

    /// <summary>
    /// The order is an index into the map's courses, counted from 0.
    /// </summary>
    public JsonNode Course(string map, int order) =>
        Get("course/listOneWithUnlock", new { courseId = Map(map).List("courses")[order].Text("_id") });

    public List<JsonNode> Lessons(string map, int course) => Course(map, course).List("lessons");

    /// <summary>A song that none of the invented learners has played.</summary>
    public JsonNode UnplayedSong() => Lessons("GuitarStudyMapIntermediateDegree", 8).Last(lesson =>
        lesson.Text("lessonType") == "practice"
        && Post("practice/leaderboardOfOnePractice", new { practiceId = lesson.Text("_id") }).List("leaderboard").Count == 0);

    public JsonNode Report(JsonNode lesson, float score) =>
        Post("progress/createOne", new { lessonId = lesson.Text("_id"), score });

    public void Dispose() => http.Dispose();

    /// <summary>
    /// Turns each property of the anonymous object into a field by its name, so { score = 1 } gives
    /// score=1, and a null value is sent as Fields.NullText. Given fields are appended: one called
    /// degree would be sent beside the default, not in its place.
    /// </summary>
    List<KeyValuePair<string, string>> FieldsOf(object? fields) =>
    [
        new("instrumentName", Instrument),
        new("degree", Degree),
        .. (fields?.GetType().GetProperties() ?? [])
            .Select(field => KeyValuePair.Create(field.Name, field.GetValue(fields)?.ToString() ?? Fields.NullText)),
    ];
}

/// <summary>What the server sent back.</summary>
public sealed record Answer(int Status, byte[] Bytes, string? ContentType)
{
    public string Body => Encoding.UTF8.GetString(Bytes);

    /// <summary>
    /// Parsed anew on each access, and only usable if the body is JSON; for a file, read Bytes.
    /// </summary>
    public JsonNode Envelope => JsonNode.Parse(Bytes)!;

    /// <summary>
    /// Null means that the server named no error, which is how tests recognise success.
    /// </summary>
    public string? Code => (string?)Envelope["errorPayload"]?["code"];

    /// <summary>
    /// The exception carries status and body, so a failed test shows what the server answered.
    /// </summary>
    public JsonNode Payload => Status == 200 ? Envelope["payload"]! : throw new InvalidOperationException($"{Status}: {Body}");
}

/// <summary>Reads members by a dotted path, and insists on their JSON type as the app does.</summary>
public static class JsonReading
{
    /// <summary>
    /// Follows member names only, as in "orderInfo.orderId", not array indexes. A member that is
    /// missing or JSON null throws, and the message names the whole path.
    /// </summary>
    public static JsonNode At(this JsonNode node, string path) =>
        path.Split('.').Aggregate(node, (parent, name) => parent[name] ?? throw new KeyNotFoundException($"No {path} in {node}"));

    /// <summary>
    /// Throws if the value is a number or a boolean, so a test that expects "200" also checks that
    /// the server sends a string.
    /// </summary>
    public static string Text(this JsonNode node, string path) => node.At(path).GetValue<string>();

    public static int Int(this JsonNode node, string path) => node.At(path).GetValue<int>();

    public static bool Bool(this JsonNode node, string path) => node.At(path).GetValue<bool>();

    /// <summary>
    /// OfType leaves out JSON nulls, so Count may be smaller than the array's length.
    /// </summary>
    public static List<JsonNode> List(this JsonNode node, string path) => [.. node.At(path).AsArray().OfType<JsonNode>()];

    public static List<string> Texts(this IEnumerable<JsonNode> nodes, string path) => [.. nodes.Select(node => node.Text(path))];
}
