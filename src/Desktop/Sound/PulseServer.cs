/*
 * Asks the PulseAudio server for its default devices and returns what it says as an immutable
 * record. Ask blocks the calling thread on a main loop of its own: each question starts an
 * operation, and the loop turns until the library has called one of the static Receive methods and
 * the operation has ended. Those methods share no fields with Ask; they get a pointer to its local
 * answer and replace the record there. The question about the server must come first, because its
 * answer creates the record and gives the names for the later ones.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Vesk.Desktop;

/// <summary>The names of a PulseAudio server's default devices; empty for one that it lacks.</summary>
/// <param name="HearsStereo">The microphone has a left and a right channel, and no others.</param>
/// <param name="IsTooLoud">The speaker is turned up beyond its full volume.</param>
/// <param name="Latency">Seconds that this program's sound spends in the server and the speaker; 0 while it plays none.</param>
sealed unsafe partial record PulseServer(string Speaker, string Microphone, bool HearsStereo, bool IsTooLoud, double Latency)
{
    /// <summary>
    /// SoundSystem puts this in place of null when a server that it knew stops answering, and so
    /// goes on asking. Receive starts from it too, so whatever no later answer fills in stays false
    /// or 0.
    /// </summary>
    public static readonly PulseServer Gone = new("", "", false, false, 0);

    const string Library = "libpulse.so.0";
    /// <summary>
    /// Lower states are steps of connecting and higher ones mean failure or an end, so waiting
    /// while the state is below 4 also stops when the connection fails.
    /// </summary>
    const int ContextReady = 4;
    const int OperationRunning = 0;
    const uint FullVolume = 0x10000;

    // Where the library's pa_sink_info and pa_source_info have them, on 64-bit systems.
    const int ChannelsAt = 36, VolumeAt = 172, MutedAt = 304;

    // Where pa_sink_input_info has them.
    const int BufferTimeAt = 304, SpeakerTimeAt = 312, PropertiesAt = 344;

    /// <summary>
    /// Tried once, so that a machine without the library gets null from Ask and not an exception
    /// from the first import.
    /// </summary>
    static readonly bool IsInstalled = NativeLibrary.TryLoad(Library, out _);

    /// <summary>
    /// Runs before Ask can make a context, which is when the library reads this variable. A value
    /// that is already set stays, as overwrite is 0.
    /// </summary>
    static PulseServer() =>
        SDL_setenv_unsafe("PULSE_CLIENTCONFIG", Path.Combine(AppContext.BaseDirectory, "pulse-client.conf"), overwrite: 0);

    /// <summary>Null if none answers. PipeWire answers as one too.</summary>
    public static PulseServer? Ask()
    {
        if (!IsInstalled)
            return null;
        PulseServer? answer = null;
        var loop = pa_mainloop_new();
        var context = pa_context_new(pa_mainloop_get_api(loop), "Vesk");
        // A failed connection needs no way out of its own: the library then returns 0 for the
        // question below, Await skips it, answer stays null, and the clean-up still runs.
        if (pa_context_connect(context, 0, 0, 0) == 0)
            RunWhile(loop, () => pa_context_get_state(context) < ContextReady);
        // The pointer holds because answer is a plain local on the stack, which the garbage
        // collector doesn't move, and Ask waits here meanwhile. Capturing answer in a lambda would
        // put it on the heap and break this.
        Await(pa_context_get_server_info(context, &Receive, Unsafe.AsPointer(ref answer)));
        if (answer is { Speaker: not "" })
        {
            Await(pa_context_get_sink_info_by_name(context, answer.Speaker, &ReceiveVolume, Unsafe.AsPointer(ref answer)));
            Await(pa_context_get_sink_input_info_list(context, &ReceiveStream, Unsafe.AsPointer(ref answer)));
        }
        // Asked independently of the speaker, so a machine with only a microphone still learns its
        // channels.
        if (answer is { Microphone: not "" })
            Await(pa_context_get_source_info_by_name(context, answer.Microphone, &ReceiveChannels, Unsafe.AsPointer(ref answer)));
        // The context uses the loop's API, so it has to go before the loop does.
        pa_context_disconnect(context);
        pa_context_unref(context);
        pa_mainloop_free(loop);
        return answer;

        void Await(nint question)
        {
            if (question == 0)
                return;
            RunWhile(loop, () => pa_operation_get_state(question) == OperationRunning);
            pa_operation_unref(question);
        }
    }

    static void RunWhile(nint loop, Func<bool> isWaiting)
    {
        while (isWaiting())
        {
            // Sleeps until something happens and runs the callbacks on this thread. A negative
            // result means that the loop failed; without the return, the condition might never
            // change.
            if (pa_mainloop_iterate(loop, block: 1, 0) < 0)
                return;
        }
    }

    [UnmanagedCallersOnly]
    static void Receive(nint context, Info* info, void* answer)
    {
        if (info is null)
            return;

        // In place of missing devices the server offers a dummy speaker, and what the speaker plays as a microphone.
        var sink = Text(info->DefaultSink);
        var source = Text(info->DefaultSource);
        // With "auto_null" and "auto_null.monitor" both names become empty, and Ask puts no
        // further questions.
        Unsafe.AsRef<PulseServer?>(answer) =
            Gone with { Speaker = sink == "auto_null" ? "" : sink, Microphone = source.EndsWith(".monitor") ? "" : source };
    }

    [UnmanagedCallersOnly]
    static void ReceiveChannels(nint context, byte* info, int isLast, void* answer)
    {
        // The library ends its answer with a call that has no info, which must not touch the
        // record.
        if (info is null)
            return;
        // Never null here, since Ask puts this question only after Receive has stored a record
        // with a microphone's name.
        ref var server = ref Unsafe.AsRef<PulseServer>(answer);
        server = server with { HearsStereo = Text(pa_channel_map_to_name(info + ChannelsAt)) == "stereo" };
    }

    [UnmanagedCallersOnly]
    static void ReceiveVolume(nint context, byte* info, int isLast, void* answer)
    {
        if (info is null)
            return;
        ref var server = ref Unsafe.AsRef<PulseServer>(answer);
        // The loudest channel decides: 65536 is full volume and passes, 65537 is too loud. A muted
        // speaker never is.
        server = server with { IsTooLoud = info[MutedAt] == 0 && pa_cvolume_max(info + VolumeAt) > FullVolume };
    }

    [UnmanagedCallersOnly]
    static void ReceiveStream(nint context, byte* info, int isLast, void* answer)
    {
        // The list holds the streams of other programs too, so only one whose process id is ours
        // counts. If several are ours, the last one listed decides; if none is, Latency stays 0,
        // which DefaultDevice.ObserveLatency ignores.
        if (info is null
            || Text(pa_proplist_gets(*(nint*)(info + PropertiesAt), "application.process.id")) != $"{Environment.ProcessId}")
        {
            return;
        }
        ref var server = ref Unsafe.AsRef<PulseServer>(answer);
        // Both times are in microseconds: 20000 in the buffer and 30000 in the speaker make 0.05
        // seconds.
        server = server with { Latency = (*(ulong*)(info + BufferTimeAt) + *(ulong*)(info + SpeakerTimeAt)) / 1e6 };
    }

    /// <summary>
    /// Copies the text, as the library's memory is only good during the callback; a null pointer
    /// becomes an empty string.
    /// </summary>
    static string Text(nint utf8) => Marshal.PtrToStringUTF8(utf8) ?? "";

    [LibraryImport(Library)]
    private static partial nint pa_mainloop_new();

    [LibraryImport(Library)]
    private static partial nint pa_mainloop_get_api(nint loop);

    [LibraryImport(Library)]
    private static partial int pa_mainloop_iterate(nint loop, int block, nint result);

    [LibraryImport(Library)]
    private static partial void pa_mainloop_free(nint loop);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint pa_context_new(nint api, string name);

    [LibraryImport(Library)]
    private static partial int pa_context_connect(nint context, nint server, int flags, nint spawning);

    [LibraryImport(Library)]
    private static partial int pa_context_get_state(nint context);

    [LibraryImport(Library)]
    private static partial nint pa_context_get_server_info(
        nint context, delegate* unmanaged<nint, Info*, void*, void> receive, void* answer);

    [LibraryImport(Library)]
    private static partial void pa_context_disconnect(nint context);

    [LibraryImport(Library)]
    private static partial void pa_context_unref(nint context);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint pa_context_get_sink_info_by_name(
        nint context, string name, delegate* unmanaged<nint, byte*, int, void*, void> receive, void* answer);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint pa_context_get_source_info_by_name(
        nint context, string name, delegate* unmanaged<nint, byte*, int, void*, void> receive, void* answer);

    /// <summary>
    /// The text belongs to the library, so it comes as a bare pointer; marshalling it as a string
    /// would free it.
    /// </summary>
    [LibraryImport(Library)]
    private static partial nint pa_channel_map_to_name(byte* map);

    [LibraryImport(Library)]
    private static partial nint pa_context_get_sink_input_info_list(
        nint context, delegate* unmanaged<nint, byte*, int, void*, void> receive, void* answer);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint pa_proplist_gets(nint properties, string key);

    [LibraryImport(Library)]
    private static partial uint pa_cvolume_max(byte* volume);

    [LibraryImport(Library)]
    private static partial int pa_operation_get_state(nint operation);

    [LibraryImport(Library)]
    private static partial void pa_operation_unref(nint operation);

    /// <summary>The beginning of the library's pa_server_info.</summary>
    readonly record struct Info(
        nint User, nint Host, nint Version, nint ServerName, int Format, int Rate, byte Channels,
        nint DefaultSink, nint DefaultSource);
}
