using System.Security.Cryptography;
using System.Text.Json;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.AspNetCore.WebUtilities;
using Microsoft.Net.Http.Headers;

namespace Vesk.Server;

/// <summary>Takes the fields out of an HTTP request, in whichever of the plain and encrypted forms they come.</summary>
internal sealed class RequestReader(KeyRing keys)
{
    /// <param name="filePath">Where to put a file part. The caller removes what is left there.</param>
    public async Task<Request> ReadAsync(HttpRequest http, Operation operation, string filePath)
    {
        var limit = http.HttpContext.Features.GetRequiredFeature<IHttpMaxRequestBodySizeFeature>();
        limit.MaxRequestBodySize = operation.MaxBodyBytes;
        try
        {
            var fields = await ReadFieldsAsync(http, filePath);
            var authorization = Header(http, Headers.Authorization) ?? "";
            return new Request(fields, Fields.ParseQuery(Header(http, Headers.CommonParameters) ?? ""))
            {
                BearerToken = authorization.StartsWith(Headers.BearerPrefix)
                    ? authorization[Headers.BearerPrefix.Length..]
                    : null,
                Id = Header(http, Headers.RequestId),
                FilePath = File.Exists(filePath) ? filePath : null,
            };
        }
        catch (BadHttpRequestException error) when (error.StatusCode == StatusCodes.Status413PayloadTooLarge)
        {
            throw new Refusal(ErrorCodes.BadFile, "The request is too large.");
        }
        catch (Exception error) when (error is FormatException or CryptographicException or ArgumentException or JsonException
            or InvalidOperationException or InvalidDataException or IOException)
        {
            // One answer for every kind of damage: telling them apart would help to break the key's wrapping.
            throw Refusal.BadRequest("The request cannot be read.");
        }
    }

    private static string? Header(HttpRequest http, string name) =>
        http.Headers[name] is [.., { Length: > 0 } last] ? last : null;

    private async Task<Dictionary<string, string>> ReadFieldsAsync(HttpRequest http, string filePath)
    {
        var cipher = Header(http, Headers.Key) is { } wrapped
            ? new RequestCipher(keys.Unwrap(wrapped), Header(http, Headers.Iv) ?? "")
            : null;
        if (HttpMethods.IsGet(http.Method))
        {
            var query = (http.QueryString.Value ?? "").TrimStart('?');
            return cipher?.OpenQuery(query) ?? Fields.ParseQuery(query);
        }

        if (MediaTypeHeaderValue.TryParse(http.ContentType, out var type) && type.Boundary.HasValue)
        {
            return await ReadPartsAsync(
                new MultipartReader(HeaderUtilities.RemoveQuotes(type.Boundary).Value!, http.Body), filePath);
        }

        var body = await ReadTextAsync(http.Body);
        return cipher?.OpenBody(body) ?? Fields.ParseForm(body);
    }

    private static async Task<Dictionary<string, string>> ReadPartsAsync(MultipartReader parts, string filePath)
    {
        var fields = new Dictionary<string, string>();
        while (await parts.ReadNextSectionAsync() is { } part)
        {
            if (part.AsFileSection() is not null)
            {
                await using var file = File.Create(filePath);
                await part.Body.CopyToAsync(file);
            }
            else if (part.AsFormDataSection() is { } field)
            {
                fields[field.Name] = await ReadTextAsync(part.Body);
            }
        }

        return fields;
    }

    private static async Task<string> ReadTextAsync(Stream body)
    {
        using var reader = new StreamReader(body, leaveOpen: true);
        return await reader.ReadToEndAsync();
    }
}
