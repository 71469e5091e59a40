/*
 * Turns an HTTP request into a Request. ReadHead needs only the headers, so it can serve before
 * the body has arrived; ReadAsync limits the size, collects the fields from the query, the body or
 * multipart parts, and joins them to the head. With a wrapped key in the headers, a query or a
 * plain body goes through RequestCipher, while multipart fields are taken as sent. Unreadable
 * input, excess size and a failing disk each end in a Refusal with its own code.
 */
using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.AspNetCore.WebUtilities;
using Microsoft.Net.Http.Headers;

namespace Vesk.Server;

/// <summary>Takes the fields out of an HTTP request, in whichever of the plain and encrypted forms they come.</summary>
sealed class RequestReader(KeyRing keys)
{
    /// <summary>
    /// 1,048,576, counted in bytes for the whole body and in characters for the decoded text.
    /// </summary>
    const int MaxTextLength = 1 << 20;

    /// <summary>Reads what stands in the headers.</summary>
    public static Request ReadHead(HttpRequest http)
    {
        var authorization = Header(http, Headers.Authorization) ?? "";
        return new Request(Fields.ParseQuery(Header(http, Headers.CommonParameters) ?? ""))
        {
            // Another scheme, or no header, leaves the token null.
            BearerToken = authorization.StartsWith(Headers.BearerPrefix) ? authorization[Headers.BearerPrefix.Length..] : null,
            Id = Header(http, Headers.RequestId),
            Time = DateTimeOffset.TryParse(Header(http, Headers.Time), CultureInfo.InvariantCulture, out var time) ? time : null,
        };
    }

    /// <param name="filePath">Where to put a file part. The caller removes what is left there.</param>
    public async Task<Request> ReadAsync(HttpRequest http, Operation operation, string filePath)
    {
        var limit = http.HttpContext.Features.GetRequiredFeature<IHttpMaxRequestBodySizeFeature>();
        var mostBytes = MaxTextLength + operation.MaxFileBytes;
        // A chunked body has no ContentLength; the comparison is then false, and the limit set
        // below catches it during reading.
        var isTooLarge = http.ContentLength > mostBytes;
        // This must come before the first read, after which the limit is fixed. Null lifts it, so
        // that an oversized body can be drained. An operation without files gets 1,048,576 bytes,
        // multipart framing included.
        limit.MaxRequestBodySize = isTooLarge ? null : mostBytes;
        try
        {
            if (isTooLarge)
            {
                // Whoever is still sending would find the connection closed, and no reply.
                await http.Body.CopyToAsync(Stream.Null);
                throw TooLarge();
            }

            var fields = await ReadFieldsAsync(http, filePath);
            // File.Exists tells whether a file part came, so it must follow the reading of the
            // fields, and nothing may lie at filePath beforehand.
            return ReadHead(http) with { Values = fields, FilePath = File.Exists(filePath) ? filePath : null };
        }
        catch (BadHttpRequestException error) when (error.StatusCode == StatusCodes.Status413PayloadTooLarge)
        {
            // BadHttpRequestException is an IOException, so this catch must stand before the
            // general one, which would call it unreadable. A Refusal thrown during reading passes
            // both.
            throw TooLarge();
        }
        catch (Exception error) when (error is FormatException or CryptographicException or ArgumentException or JsonException
            or InvalidOperationException or InvalidDataException or IOException)
        {
            // One answer for every kind of damage: telling them apart would help to break the key's wrapping.
            throw Refusal.BadRequest("The request cannot be read.");
        }
    }

    /// <summary>
    /// Of a repeated header the last value counts; if that is empty, the header counts as missing.
    /// </summary>
    static string? Header(HttpRequest http, string name) =>
        http.Headers[name] is [.., { Length: > 0 } last] ? last : null;

    static Refusal TooLarge() => new(ErrorCodes.BadFile, "The request is too large.");

    async Task<Dictionary<string, string>> ReadFieldsAsync(HttpRequest http, string filePath)
    {
        // No key header means a plain request: cipher stays null and the plain parsers below take
        // over.
        var cipher = Header(http, Headers.Key) is { } wrapped
            ? new RequestCipher(keys.Unwrap(wrapped), Header(http, Headers.Iv) ?? "")
            : null;
        if (HttpMethods.IsGet(http.Method))
        {
            // Value is the raw query, still escaped and with its question mark.
            var query = (http.QueryString.Value ?? "").TrimStart('?');
            return cipher?.OpenQuery(query) ?? Fields.ParseQuery(query);
        }

        if (MediaTypeHeaderValue.TryParse(http.ContentType, out var type) && type.Boundary.HasValue)
        {
            // The boundary may come in quotes, which are not part of the delimiter in the body.
            return await ReadPartsAsync(
                new MultipartReader(HeaderUtilities.RemoveQuotes(type.Boundary).Value!, http.Body), filePath);
        }

        var body = await ReadTextAsync(http.Body, MaxTextLength);
        return cipher?.OpenBody(body) ?? Fields.ParseForm(body);
    }

    static async Task<Dictionary<string, string>> ReadPartsAsync(MultipartReader parts, string filePath)
    {
        var fields = new Dictionary<string, string>();
        // The text fields share one allowance: after one of 1,000,000 characters, 48,576 are left
        // for the rest.
        var textLeft = MaxTextLength;
        while (await parts.ReadNextSectionAsync() is { } part)
        {
            if (part.AsFileSection() is not null)
            {
                // A second file part overwrites the first, as a repeated field name does with its
                // value.
                await StoreAsync(part.Body, filePath);
            }
            else if (part.AsFormDataSection() is { } field)
            {
                var text = await ReadTextAsync(part.Body, textLeft);
                textLeft -= text.Length;
                fields[field.Name] = text;
            }
        }

        return fields;
    }

    static async Task StoreAsync(Stream body, string path)
    {
        // Without a buffer each write reaches the file system within the try below. A buffered
        // rest would fail only on closing, where a full disk would pass for an unreadable request.
        await using var file = new FileStream(path, FileMode.Create, FileAccess.Write, FileShare.None, bufferSize: 0);
        var block = new byte[64 * 1024];
        while (await body.ReadAsync(block) is > 0 and var length)
        {
            // Only the write is guarded. An IOException from reading the body means a broken
            // upload and is left to ReadAsync.
            try
            {
                await file.WriteAsync(block.AsMemory(0, length));
            }
            catch (IOException error)
            {
                // That is no fault of the request.
                throw new Refusal(
                    DiskFault.IsFull(error) ? ErrorCodes.DiskFull : ErrorCodes.ServerFault, $"A file can't be received: {error.Message}");
            }
        }
    }

    static async Task<string> ReadTextAsync(Stream body, int maxLength)
    {
        // The body belongs to the request or the multipart reader, so it stays open.
        using var reader = new StreamReader(body, leaveOpen: true);
        var text = new StringBuilder();
        var block = new char[4096];
        while (await reader.ReadAsync(block) is > 0 and var length)
        {
            text.Append(block, 0, length);
            // Checked after each block, so at most 4,096 characters beyond the limit are held. A
            // text of exactly maxLength passes.
            if (text.Length > maxLength)
                throw TooLarge();
        }

        return text.ToString();
    }
}
