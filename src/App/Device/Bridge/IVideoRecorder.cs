/*
 * Lets AndroidAgent drive a recorder found on the stage; without one, nothing happens.
 */
namespace Vesk.App.Device;

/// <summary>Films a performance.</summary>
public interface IVideoRecorder
{
    void StartPreview(string mp3Path);

    void StartRecord();

    void PauseRecord();

    void ResumeRecord();

    void RestartRecord();

    void StopRecorder(bool keepOutput);
}
