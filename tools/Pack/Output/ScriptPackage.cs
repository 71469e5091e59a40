/*
 * Turns a folder of Lua files into one package in two stages. ListModules compiles each file to
 * find its mistakes and lists the good ones by module name as JSON. Seal takes such bytes, zips
 * them as a single entry and scrambles the result. Mistakes are noted in the given Problems, so a
 * broken script doesn't hide those in the next.
 */
using System.IO.Compression;
using Lua;
using Vesk.App.Framework;

namespace Vesk.Pack;

/// <summary>All Lua modules in one scrambled zip file.</summary>
static class ScriptPackage
{
    // A fixed date makes the same scripts give the same bytes, and so no download.
    static readonly DateTimeOffset EntryDate = new(2020, 1, 1, 0, 0, 0, TimeSpan.Zero);

    public static byte[] ListModules(string folder, Problems problems)
    {
        // Ordinal sorting makes the output independent of the order in which the file system lists
        // the files.
        var modules = new SortedDictionary<string, string>(StringComparer.Ordinal);
        using var state = LuaState.Create();
        foreach (var file in Directory.Exists(folder) ? Directory.GetFiles(folder, "*.lua", SearchOption.AllDirectories) : [])
        {
            // The folder is not part of the name: 'ui/Menu.lua' and 'Menu.lua' are both 'menu',
            // and the second is reported.
            var name = Path.GetFileNameWithoutExtension(file).ToLowerInvariant();
            if (problems.Try(() => Check(state, file)) && !modules.TryAdd(name, file))
            {
                problems.Add(
                    new ContentException(new Place(file), $"the module '{name}' is already in {new Place(modules[name])}"));
            }
        }
        return JsonFiles.WriteList("scripts", modules, (writer, module) =>
        {
            writer.WriteString("fileName", module.Key);
            writer.WriteString("content", File.ReadAllText(module.Value));
        });
    }

    static void Check(LuaState state, string file)
    {
        try
        {
            state.Load(File.ReadAllText(file), file);
        }
        catch (LuaCompileException mistake)
        {
            var message = mistake.MessageWithNearToken.ReplaceLineEndings("");
            throw new ContentException(new Place(file, mistake.Position.Line), message);
        }
    }

    public static byte[] Seal(byte[] modules)
    {
        using var stream = new MemoryStream();
        // The zip has to be disposed before the stream is read, because its central directory is
        // only written then.
        using (var zip = new ZipArchive(stream, ZipArchiveMode.Create))
        {
            var entry = zip.CreateEntry(IOTools.ZippedEntryName);
            entry.LastWriteTime = EntryDate;
            using var content = entry.Open();
            content.Write(modules);
        }
        var bytes = stream.ToArray();
        IOTools.Enc(bytes);
        return bytes;
    }
}
