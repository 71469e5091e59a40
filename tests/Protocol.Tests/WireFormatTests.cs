/*
 * Pins down the formats that requests and lesson files have outside the program: encrypted texts,
 * query strings and the lesson file codec. Fixed expected values guard the exact bytes, and round
 * trips check that reading undoes writing.
 */
using System.Text;

namespace Vesk.Protocol.Tests;

public class WireFormatTests
{
    static readonly RequestCipher Cipher = new("abcdefghABCDEFGH", "0123456789012345");

    // The expected texts in this class were made with the openssl command.
    [Theory]
    [InlineData("", "")]
    [InlineData("0123456789abcdef", "DMClQVUsX5wHF7n3JbvlwX==")]
    [InlineData("0123456789abcdefg", "DMZwXOGmX6oWH7f4BqpavKkTg4G5wMFWej+MO4E6NwD=")]
    public void Texts_are_filled_with_zeros_to_whole_blocks(string text, string encrypted)
    {
        Assert.Equal(encrypted, Cipher.Encrypt(text));
        // Decrypting leaves the filling in place. Sixteen characters stay as they are, while 17
        // come back as (17 + 15) / 16 * 16 = 32, the last 15 of them zeros.
        Assert.Equal(text.PadRight((text.Length + 15) / 16 * 16, '\0'), Cipher.Decrypt(encrypted));
    }

    [Fact]
    public void The_file_key_is_sealed_with_AES_256()
    {
        var secret = new Provisioning("abcdefghABCDEFGHabcdefghABCDEFGH", "0123456789012345");

        Assert.Equal("20c531178c849437b839b79fdae23f81", secret.Seal("file key"));
    }

    [Fact]
    public void Awkward_values_survive_every_form()
    {
        var fields = new Dictionary<string, string> { ["a&b"] = "1+1=2 & 100% #1", ["name"] = "小雨 🎸 \"x\"", ["empty"] = "" };

        // ParseQuery leaves a plus sign as it is, so ToQuery has to escape pluses and may not
        // write a space as one.
        Assert.Equal(fields, Fields.ParseQuery(Fields.ToQuery(fields)));
        Assert.Equal(fields, Fields.ParseForm(Fields.ToQuery(fields)));
        Assert.Equal(fields, Cipher.OpenQuery(Cipher.SealQuery(fields)));
        Assert.Equal(fields, Cipher.OpenBody(Cipher.SealBody(fields)));
    }

    /// <summary>
    /// The last of several equal names wins, empty parts are skipped, and only the first =
    /// separates name from value. A stray percent sign stays, and a name without = has an empty
    /// value.
    /// </summary>
    [Theory]
    [InlineData("a=+86", "+86")]
    [InlineData("a=1&a=2", "2")]
    [InlineData("&a=x=y&&", "x=y")]
    [InlineData("a=100%", "100%")]
    [InlineData("a", "")]
    public void Queries_are_read_tolerantly(string query, string value) => Assert.Equal(value, Fields.ParseQuery(query)["a"]);

    [Theory]
    [InlineData("", 5, "55555")]
    [InlineData("", 12, "121212121212")]
    [InlineData("ab", 10, "ab10ab10ab")]
    public void The_codec_repeats_key_and_length(string key, int length, string keyStream)
    {
        var data = new byte[length];

        // Over zero bytes the codec leaves its key stream bare: the key followed by the data's
        // length in decimal, repeated and cut to fit. Key ab and 10 bytes give ab10ab10ab.
        // Applying it again restores the data.
        LessonFileCodec.Apply(key, data);
        Assert.Equal(keyStream, Encoding.ASCII.GetString(data));
        LessonFileCodec.Apply(key, data);
        Assert.Equal(new byte[length], data);
    }
}
