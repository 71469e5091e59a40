using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Vesk.Desktop;

/// <summary>The desktop's dialog for opening a file.</summary>
sealed unsafe class FileDialog(NativeWindow window, Stage stage) : IFilePicker
{
    public void Pick(IReadOnlyList<string> extensions, Action<string?> done)
    {
        // SDL reads the filter until it has answered.
        var filter = (SDL_DialogFileFilter*)NativeMemory.Alloc((nuint)sizeof(SDL_DialogFileFilter));
        filter->name = (byte*)Marshal.StringToCoTaskMemUTF8(string.Join(", ", extensions.Select(extension => $"*.{extension}")));
        filter->pattern = (byte*)Marshal.StringToCoTaskMemUTF8(string.Join(';', extensions));
        var request = GCHandle.Alloc(new Request(stage, done, (nint)filter));
        var filters = Math.Min(1, extensions.Count);
        SDL_ShowOpenFileDialog(&Answer, GCHandle.ToIntPtr(request), window.Handle, filter, filters, (byte*)null, false);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Answer(nint state, byte** files, int chosenFilter)
    {
        var handle = GCHandle.FromIntPtr(state);
        var request = (Request)handle.Target!;
        handle.Free();
        var filter = (SDL_DialogFileFilter*)request.Filter;
        Marshal.FreeCoTaskMem((nint)filter->name);
        Marshal.FreeCoTaskMem((nint)filter->pattern);
        NativeMemory.Free(filter);

        var failure = files is null ? SDL_GetError() : null;
        var path = files is null ? null : Marshal.PtrToStringUTF8((nint)files[0]);
        request.Stage.Post(() =>
        {
            if (failure is not null)
                request.Stage.Warn($"No file dialog can be shown: {failure}");
            request.Done(string.IsNullOrEmpty(path) ? null : path);
        });
    }

    sealed record Request(Stage Stage, Action<string?> Done, nint Filter);
}
