namespace Vesk.App.Api;

/// <summary>The envelope of every JSON reply.</summary>
public sealed class PackedData<S> where S : class
{
    public bool error;
    public S? payload;
    public ErrorPayload errorPayload = new();
}

public sealed class ErrorPayload
{
    public string code = "";
    public string message = "";
}

/// <summary>The envelope as it is read to find out whether the server has ended the session.</summary>
public sealed class CheckData
{
    public bool error;
    public TimePayLoad payload = new();
    public string localIP = "";
    public bool errorFlag;
    public ErrorPayload errorPayload = new();
}

public sealed class TimePayLoad
{
    public string timestamp = "";
}

/// <summary>The reply of an operation that has nothing to say.</summary>
public sealed class NullData
{
    public string logId = "";
}

/// <summary>The encrypted key of the lesson files, as hex digits.</summary>
public sealed class NullData_K
{
    public string lodId = "";
}

/// <summary>The session token that a sign-in yields.</summary>
public sealed class QuorvaneToken
{
    public string token = "";
}

/// <summary>A file: a part of an upload, or the body of a download.</summary>
public sealed class BinaryData(string fieldName, byte[] contents, string fileName, string mimeType)
{
    public string fieldName = fieldName;
    public byte[] contents = contents;
    public string fileName = fileName;
    public string mimeType = mimeType;

    public BinaryData() : this([])
    {
    }

    public BinaryData(byte[] contents) : this("", contents, "", "")
    {
    }
}
