using System.IO.Compression;

namespace Vesk.Pack.Tests;

public sealed class FileTests : IDisposable
{
    readonly Bench bench = new();

    public FileTests() => bench.Start();

    public void Dispose() => bench.Dispose();

    [Fact]
    public void Scrambling_uses_the_length_as_its_key()
    {
        byte[] bytes = [1, 2, 3, 4, 5];
        IOTools.Enc(bytes);
        Assert.Equal([4, 2, 3, 4, 0], bytes);
    }

    [Fact]
    public void A_packed_folder_keeps_its_own_name_and_every_file_name()
    {
        foreach (var file in new[] { "a/b/data.txt", "a/b/d/a.txt", "a/b/skipped.meta" })
            AtomicFile.Write(bench.In(file), file);

        IOTools.BundleFolder(bench.In("a/b"), bench.In("pack"));
        IOTools.UnBundleFolder(bench.In("pack"), bench.In("x"));

        Assert.Equal([bench.In("x/b/d/a.txt"), bench.In("x/b/data.txt")],
            Directory.GetFiles(bench.In("x"), "*", SearchOption.AllDirectories).Order());
        Assert.Equal("a/b/d/a.txt", File.ReadAllText(bench.In("x/b/d/a.txt")));
    }

    [Fact]
    public void No_entry_of_a_zip_leaves_its_folder()
    {
        using (var zip = ZipFile.Open(bench.In("evil.zip"), ZipArchiveMode.Create))
        {
            foreach (var name in new[] { "../escaped", bench.In("escaped"), "inner/", "inner/kept" })
                zip.CreateEntry(name);
        }

        Assert.True(IOTools.UnZip(bench.In("evil.zip"), bench.In("x")));

        Assert.Equal([bench.In("x/inner/kept")], Directory.GetFiles(bench.In("x"), "*", SearchOption.AllDirectories));
        Assert.False(File.Exists(bench.In("escaped")));
    }

    [Fact]
    public void A_zip_with_a_password_opens_with_that_alone()
    {
        AtomicFile.Write(bench.In("song.txt"), "小蜜蜂");
        Assert.True(IOTools.ZipFile(bench.In("song.txt"), bench.In("song.zip"), "hum"));

        Assert.All(["", "Hum"], wrong => Assert.False(IOTools.UnZip(bench.In("song.zip"), bench.In("x"), wrong)));
        Assert.True(IOTools.UnZip(bench.In("song.zip"), bench.In("x"), "hum"));
        Assert.Equal("小蜜蜂", File.ReadAllText(bench.In("x/song.txt")));
    }

    [Fact]
    public void Zipped_bytes_come_back_whole_or_not_at_all()
    {
        var bytes = Enumerable.Range(0, 9000).Select(i => (byte)(i * i)).ToArray();
        var zipped = IOTools.ZipBytes(bytes, "", requireReturnData: true)!;

        Assert.Equal(bytes, IOTools.UnZipBytes(zipped));
        Assert.Throws<InvalidDataException>(() => IOTools.UnZipBytes(zipped[..^30]));
        Assert.False(File.Exists(IOTools.TmpZippedFilePath));
        Assert.False(File.Exists(IOTools.TmpUnZippedFilePath));
        Assert.Throws<IOException>(() => IOTools.ZipBytes(bytes, bench.In("no/such/folder.zip"), requireReturnData: false));
    }

    [Theory]
    [InlineData("下载/Tavo%20Desktop/a b#1%.json")]
    [InlineData("plain/c:1?.json")]
    public void The_address_of_a_file_leads_back_to_it(string name) =>
        Assert.Equal(bench.In(name), new Uri(IOTools.AddressOf(bench.In(name))).LocalPath);

    [Fact]
    public void Only_new_and_changed_entries_of_the_wanted_modules_are_fetched()
    {
        var local =
            IOTools.ParseFiles("""{"files":[{"path":"/same","hash":"1"},{"path":"/changed","hash":"1"},{"path":"/bare"}]}""");
        var remote = IOTools.ParseFiles("""
            {"files":[{"path":"/same","hash":"1"},{"path":"/changed","hash":"2"},{"path":"/bare"},
              {"path":"/extra","isOptional":true},{"path":"/shared","modules":["keyboard","common"]},
              {"path":"/other","modules":["keyboard"]}]}
            """, ["base", "common"]);

        Assert.Equal(["/changed", "/shared"], IOTools.FindNewOrUpdated(local, remote).Select(entry => entry["path"].Text));
    }

    [Theory]
    [InlineData("""{"files":[{"path":"/only","note":7},{"path":"/both","hash":"2"}]}""", """,{"path":"/only","note":7}""")]
    [InlineData("damaged", "")]
    public void After_an_update_of_the_app_shipped_files_replace_downloaded_ones(string list, string stays)
    {
        AtomicFile.Write(UConfig.FileList_PersistentPath, list);
        AtomicFile.Write(bench.In("data/android/only"), "");
        AtomicFile.Write(bench.In("data/android/both"), "");

        ResLoader.ClearAll("""{"files":[{"path":"/both","hash":"1"}]}""");

        Assert.Equal("""{"files":[{"path":"/both","hash":"1"}""" + stays + "]}", File.ReadAllText(UConfig.FileList_PersistentPath));
        Assert.True(File.Exists(bench.In("data/android/only")));
        Assert.False(File.Exists(bench.In("data/android/both")));
    }

    [Fact]
    public void A_downloaded_file_that_cannot_be_deleted_after_an_update_no_longer_hides_the_shipped_one()
    {
        AtomicFile.Write(UConfig.FileList_PersistentPath, "{}");
        // Nobody may delete what lies there.
        Directory.CreateSymbolicLink(bench.In("data/android/held"), "/proc/self");
        ResLoader.ClearAll("""{"files":[{"path":"/held/comm","hash":"1"}]}""");
        Assert.Null(ResLoader.FindDownload("held/comm"));

        Directory.Delete(bench.In("data/android/held"));
        AtomicFile.Write(bench.In("data/android/held/comm"), "");
        Assert.Null(ResLoader.FindDownload("held/comm"));
        ResLoader.DeleteLeftOvers();
        Assert.False(File.Exists(bench.In("data/android/held/comm")));
    }
}
