using System.Security.Cryptography;
using System.Text;

namespace Vesk.Server;

/// <summary>Keeps the reply to a request that changed something, so that a repeat gets the same and changes nothing.</summary>
sealed class HandledRequests(Call call, Operation operation)
{
    /// <summary>How many are kept. The app may repeat a report after weeks without a server.</summary>
    public const int Count = 10_000;

    const int BlockSize = 16;

    // Replies to sign-ins hold tokens. They are stored under a key that only the sender of the request can name again.
    readonly byte[] key = SHA256.HashData(Encoding.UTF8.GetBytes(
        $"{call.Request.Id} {call.Request.BearerToken ?? call.Request.Installation} {operation.Path}"));

    byte[] Id => SHA256.HashData(key);

    public Reply? Find()
    {
        var (status, body) = call.Sql.First<(int, byte[]?)>($"select status, body from handled_requests where id = {Id}");
        if (body is null)
            return null;

        using var aes = CreateAes();
        return new Reply(status, aes.DecryptCbc(body, Id.AsSpan(0, BlockSize)));
    }

    public Reply Keep(Reply reply)
    {
        using var aes = CreateAes();
        var body = aes.EncryptCbc(reply.Body, Id.AsSpan(0, BlockSize));
        call.Sql.Run($"insert into handled_requests values ({Id}, {reply.Status}, {body}, {call.Now})");
        return reply;
    }

    Aes CreateAes()
    {
        var aes = Aes.Create();
        aes.Key = key;
        return aes;
    }
}
