using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Vesk.Desktop;

/// <summary>The desktop's dialog for opening a file. One that lies hidden behind the window doesn't keep another from opening.</summary>
sealed unsafe class FileDialog(NativeWindow window, Stage stage) : IFilePicker
{
    Request? latest;

    public void Pick(string title, IReadOnlyList<string> extensions, Action<string> onChosen, Action onFailure)
    {
        // SDL reads the filter until it has answered.
        var filter = (SDL_DialogFileFilter*)NativeMemory.Alloc((nuint)sizeof(SDL_DialogFileFilter));
        filter->name = (byte*)Marshal.StringToCoTaskMemUTF8(string.Join(", ", extensions.Select(extension => $"*.{extension}")));
        filter->pattern = (byte*)Marshal.StringToCoTaskMemUTF8(string.Join(';', extensions));
        latest = new Request(this, onChosen, onFailure, (nint)filter);

        var options = SDL_CreateProperties();
        SDL_SetStringProperty(options, SDL_PROP_FILE_DIALOG_TITLE_STRING, title);
        SDL_SetPointerProperty(options, SDL_PROP_FILE_DIALOG_WINDOW_POINTER, (nint)window.Handle);
        SDL_SetPointerProperty(options, SDL_PROP_FILE_DIALOG_FILTERS_POINTER, (nint)filter);
        SDL_SetNumberProperty(options, SDL_PROP_FILE_DIALOG_NFILTERS_NUMBER, 1);
        var state = GCHandle.ToIntPtr(GCHandle.Alloc(latest));
        SDL_ShowFileDialogWithProperties(SDL_FileDialogType.SDL_FILEDIALOG_OPENFILE, &Answer, state, options);
        SDL_DestroyProperties(options);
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
        request.Dialog.Tell(request, path, failure);
    }

    void Tell(Request request, string? path, string? failure) => stage.Post(() =>
    {
        if (!ReferenceEquals(request, latest))
            return;
        if (failure is not null)
        {
            stage.Warn($"No file dialog can be shown: {failure}");
            request.OnFailure();
        }
        else if (!string.IsNullOrEmpty(path))
        {
            request.OnChosen(path);
        }
    });

    sealed record Request(FileDialog Dialog, Action<string> OnChosen, Action OnFailure, nint Filter);
}
