namespace Vesk.App.Social;

/// <summary>Sends films the way recordings and pictures are sent.</summary>
public static class Mp4UploadSignUtils
{
    public static string UploadFile(
        string srcPath, long length, string fileEnd,
        Action<float> onProgressCallback, Action successCallback, Action onfaileCall) =>
        UploadSignUtils.UploadFile(srcPath, length, fileEnd, onProgressCallback, successCallback, onfaileCall);
}
