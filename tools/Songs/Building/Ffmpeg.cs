using System.ComponentModel;
using System.Diagnostics;
using System.IO.Pipes;
using System.Runtime.InteropServices;
using Microsoft.Win32.SafeHandles;

namespace Vesk.Songs;

/// <summary>Has the program ffmpeg write a file from what is fed to it.</summary>
public static partial class Ffmpeg
{
    const int SetPipeSizeCommand = 1031;

    /// <summary>Frames come in millions of bytes, and each time that the pipe is full two processes take turns.</summary>
    const int PipeBytes = 1 << 20;

    public static void Write(string file, string[] arguments, Action<Stream> feed)
    {
        // Without -xerror some versions end well though the disk had no room for the end of the file.
        using var ffmpeg = Start(["-loglevel", "error", "-xerror", "-y", .. arguments, file]);
        var complaints = ffmpeg.StandardError.ReadToEndAsync();
        try
        {
            using var input = ffmpeg.StandardInput.BaseStream;
            if (OperatingSystem.IsLinux() && input is PipeStream pipe)
                _ = SetPipeSize(pipe.SafePipeHandle, SetPipeSizeCommand, PipeBytes);
            feed(input);
        }
        catch (IOException) when (ffmpeg.WaitForExit(TimeSpan.FromSeconds(10)) && ffmpeg.ExitCode != 0)
        {
            // The pipe broke because ffmpeg gave up; its own words say why.
        }
        finally
        {
            ffmpeg.WaitForExit();
        }
        if (ffmpeg.ExitCode != 0)
            throw new ContentException($"ffmpeg could not write {Path.GetFileName(file)}: {complaints.Result.Trim()}");
    }

    [LibraryImport("libc", EntryPoint = "fcntl")]
    private static partial int SetPipeSize(SafePipeHandle pipe, int command, int bytes);

    static Process Start(string[] arguments)
    {
        try
        {
            return Process.Start(
                new ProcessStartInfo("ffmpeg", arguments) { RedirectStandardInput = true, RedirectStandardError = true })!;
        }
        catch (Win32Exception)
        {
            throw new ContentException("songs and videos need the program ffmpeg: install the package ffmpeg");
        }
    }
}
