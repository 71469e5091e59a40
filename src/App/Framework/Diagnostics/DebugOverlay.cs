/*
 * Runs trials by hand: one switches to the course panel, another reads a picture from the data
 * folder through a web request and uploads it, with the reply merely logged.
 */
using System.Collections;

namespace Vesk.App.Framework;

/// <summary>Trials for developers, bound to the buttons of the log viewer.</summary>
public sealed class DebugOverlay : VeskElement
{
    public void TestMessageBox()
    {
    }

    public void TestCoursePanel() => app.canvasManager.SwitchToCoursePanel();

    public void TestUploadImage() => StartRoutine(TestUploadImageAsync());

    public void UploadImageCallback(Json_UploadImage data) => AppLog.Info("uploadImageCallback");

    IEnumerator TestUploadImageAsync()
    {
        var path = Path.Combine(UConfig.DataFolder, "AvatarTest.jpeg");
        AppLog.Info($"{path} {File.Exists(path)}");
        var file = WebRequest.Get(IOTools.AddressOf(path));
        // The routine goes on once the request has ended; the bytes are read only after that.
        yield return file;
        AppLog.Info(file.Bytes.Length);
        new Http_UploadImage
        {
            userId = UConfig.Config["DebugUserId"].Text,
            binaryData = new BinaryData("image", file.Bytes, "avatar", "multipart/form-data"),
        }.Send(UploadImageCallback);
    }
}
