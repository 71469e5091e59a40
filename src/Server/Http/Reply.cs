/*
 * Holds an answer whose bytes are complete before anything is sent, so it can be built inside a
 * transaction, stored and sent later. Both forms of Of serialise an Envelope at once, and
 * SendAsync writes the result out.
 */
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Unicode;
using Microsoft.AspNetCore.Http;

namespace Vesk.Server;

/// <summary>A finished answer: an envelope, a page, or the bytes of a file.</summary>
sealed record Reply(int Status, byte[] Body, string ContentType = "application/json; charset=utf-8")
{
    static readonly JsonSerializerOptions Json = new()
    {
        Encoder = JavaScriptEncoder.Create(UnicodeRanges.All),
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
    };

    /// <summary>
    /// An operation that returns a finished Reply gets it passed on unchanged, without an envelope.
    /// </summary>
    public static Reply Of(object? payload, bool? errorFlag = null) => payload as Reply ?? new Reply(
        200, JsonSerializer.SerializeToUtf8Bytes(new Envelope<object>(false, payload) { ErrorFlag = errorFlag }, Json));

    public static Reply Of(Refusal refusal)
    {
        var envelope = new Envelope<object>(true, refusal.Payload, new EnvelopeError(refusal.Code, refusal.Message));
        return new Reply(refusal.Status, JsonSerializer.SerializeToUtf8Bytes(envelope, Json));
    }

    public async Task SendAsync(HttpResponse response)
    {
        // Status and headers must be set before the body, whose first bytes send them off.
        response.StatusCode = Status;
        response.ContentType = ContentType;
        response.ContentLength = Body.Length;
        await response.Body.WriteAsync(Body);
    }
}
