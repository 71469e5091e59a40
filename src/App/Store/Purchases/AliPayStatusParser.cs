namespace Vesk.App.Store;

/// <summary>Puts the codes of the payment apps into words.</summary>
public static class AliPayStatusParser
{
    public static string getInfo(string? statusCode) => StrRes.GetText(statusCode switch
    {
        "9000" => "300544",
        "8000" => "300545",
        "4000" => "300546",
        "5000" => "300547",
        "6001" => "300548",
        "6002" => "300549",
        "6004" => "300550",
        "-1" => "300552",
        _ => "300551",
    });
}
