using System.IO.Compression;
using System.Net;
using System.Security.Cryptography;
using System.Text;
using Core.Gameplay;
using DorvoBrumo.Backend;
using Engine.Device;
using Engine.Loop;

namespace Game.Tests.Gameplay.Packs;

/// <summary>From the server's list to playable levels, over a real connection to a local server.</summary>
public sealed class LevelPackTests : LevelTest
{
    const int BuildNumber = -1; // of a build that was given none

    readonly HttpListener m_server;
    BackendRemoteConfig m_config = null!;
    byte[] m_served = [];

    public LevelPackTests()
    {
        m_server = Loopback.Serve(Answer);

        // As on any launch but the first, which asks for no pack.
        Engine.Device.Preferences.SetInt("talven_first_open", 1);
        Engine.Device.Preferences.Save();
        DorvoBrumo.Retention.RetentionAnalyticsService.CaptureFirstLaunch();
        Write("levels/main.txt", "beach");
        WriteLevels("beach", 2, """{"MoveCount": 5}""");
        Boot();
    }

    public override void Dispose()
    {
        m_server.Close();
        base.Dispose();
    }

    [Fact]
    public void A_new_pack_is_played_after_the_attempt_and_after_a_restart()
    {
        Publish(PackWith(
            ("main.txt", "city"), ("master.txt", "city"), ("included.txt", "city"), ("city/00001.json", """{"MoveCount": 9}""")));
        Assert.Equal(5, MovesOf(1));
        Assert.EndsWith("(update pending)", LevelSource.Describe());
        RemoteLevels.ApplyPending();
        Assert.Equal(9, MovesOf(1));
        StartAgain();
        Boot();
        Assert.Equal(9, MovesOf(1));
    }

    [Fact]
    public void A_pack_that_turns_out_bad_never_comes_back()
    {
        byte[] pack = PackWith(("main.txt", "city"), ("master.txt", "city"), ("included.txt", "city"), ("city/00001.json", "{}"));
        Publish(pack);
        RemoteLevels.ApplyPending();
        Assert.True(LevelSource.IsRemote);
        RemoteLevels.QuarantineAndFallback();
        Assert.Contains("could not be reconstructed", Assert.Single(TakeProblems()));
        Assert.Equal(5, MovesOf(1));
        Publish(pack);
        RemoteLevels.ApplyPending();
        Assert.False(LevelSource.IsRemote);
    }

    [Fact]
    public void A_pack_that_is_no_longer_wanted_goes_with_the_next_attempt()
    {
        Publish(PackWith(("main.txt", "city"), ("master.txt", "city"), ("included.txt", "city"), ("city/00001.json", "{}")));
        RemoteLevels.ApplyPending();
        Apply("[]");
        Assert.True(LevelSource.IsRemote);
        RemoteLevels.ApplyPending();
        Assert.False(LevelSource.IsRemote);
        Assert.False(Directory.Exists(PathOf("levels/current")));
    }

    [Fact]
    public void What_came_during_a_download_follows_it()
    {
        byte[] second = PackWith(
            ("main.txt", "moon"), ("master.txt", "moon"), ("included.txt", "moon"), ("moon/00001.json", """{"MoveCount": 7}"""));
        Apply(ManifestFor(PackWith(("main.txt", "city")), "first"), wait: false);
        m_served = second;
        Publish(second);
        RemoteLevels.ApplyPending();
        Assert.Equal(7, MovesOf(1));
        TakeProblems();
    }

    [Theory]
    [InlineData("cut", "extract rejected")]
    [InlineData("traversal", "extract rejected")]
    [InlineData("gap", "structure invalid")]
    [InlineData("outside", "structure invalid")]
    [InlineData("other size", "SIZE check failed")]
    [InlineData("other content", "SHA256 check failed")]
    [InlineData("none", "download failed")]
    public void A_bad_pack_leaves_the_levels_as_they_are(string fault, string complaint)
    {
        byte[] good = PackWith(("main.txt", "city"), ("master.txt", "city"), ("included.txt", "city"), ("city/00001.json", "{}"));
        string manifest = ManifestFor(good);
        (manifest, m_served) = fault switch
        {
            "cut" => (ManifestFor(good[..^20]), good[..^20]),
            "traversal" => Both(PackWith(("main.txt", "city"), ("../../escaped.txt", "!"))),
            "gap" => Both(
                PackWith(("main.txt", "city"), ("master.txt", "city"), ("included.txt", "city"), ("city/00002.json", "{}"))),
            "outside" => Both(PackWith(("main.txt", ".."), ("master.txt", ".."), ("included.txt", ".."), ("00001.json", "{}"))),
            "other size" => (manifest, good[1..]),
            "other content" => (manifest, new byte[good.Length]),
            _ => (manifest, []),
        };
        Apply(manifest);
        Assert.Contains(complaint, Assert.Single(TakeProblems()));
        RemoteLevels.ApplyPending();
        Assert.Equal(5, MovesOf(1));
        Assert.Empty(Directory.GetFileSystemEntries(PathOf("levels")));
        Assert.False(File.Exists(PathOf("escaped.txt")));
    }

    [Fact]
    public void An_archive_that_claims_a_small_size_is_still_counted()
    {
        // A zip whose one entry declares 10 bytes and holds a hundred thousand times that.
        byte[] zip = ZipOf(("main.txt", new string('a', 1_000_000)));
        ReadOnlySpan<byte> size = BitConverter.GetBytes(1_000_000);
        for (int at; (at = zip.AsSpan().IndexOf(size)) >= 0;) BitConverter.GetBytes(10).CopyTo(zip, at);
        Publish(Compress(zip));
        TakeProblems();
        Assert.False(RemoteLevels.UpdatePending());
    }

    [Theory]
    [InlineData("{", "malformed")]
    [InlineData("{}", "not a JSON array")]
    [InlineData("""[{"buildNumber": 1.5}]""", "malformed")]
    [InlineData("""[{"buildNumber": -1, "url": "x", "sha256": "ab", "sizeBytes": 0}]""", "malformed (url/sha256/sizeBytes range)")]
    public void A_damaged_list_changes_nothing(string manifest, string complaint)
    {
        Publish(PackWith(
            ("main.txt", "city"), ("master.txt", "city"), ("included.txt", "city"), ("city/00001.json", """{"MoveCount": 9}""")));
        Apply(manifest);
        Assert.Contains(complaint, Assert.Single(TakeProblems()));
        RemoteLevels.ApplyPending();
        Assert.Equal(9, MovesOf(1));
    }

    static int MovesOf(int level)
    {
        Assert.True(LevelProgression.Resolve(level, out LevelResolution resolution));
        return LevelLoaderService.LoadData(resolution.Collection, resolution.Index)!.MoveCount;
    }

    void Boot()
    {
        Preferences.Open(PathOf("preferences.json"));
        var backend = new BackendService();
        backend.PrepareSingletonInstance();
        backend.OnCreate();
        m_config = backend.RemoteConfig;
        RemoteLevels.Boot();
    }

    void Publish(byte[] pack)
    {
        m_served = pack;
        Apply(ManifestFor(pack));
    }

    void Apply(string manifest, bool wait = true)
    {
        m_config.ApplyPushed(new() { Version = "1", Values = new() { ["remote_level_manifest_android"] = manifest } });
        if (wait) Patience.Until(static () => !RemoteLevels.IsUpdating, static () => FrameLoop.RunFrame(0.02));
    }

    string ManifestFor(byte[] pack, string path = "pack") => $$"""
        [{"buildNumber": {{BuildNumber}}, "url": "{{m_server.Prefixes.First()}}{{path}}",
          "sha256": "{{Convert.ToHexString(SHA256.HashData(pack))}} ", "sizeBytes": {{pack.Length}}}]
        """;

    (string, byte[]) Both(byte[] pack) => (ManifestFor(pack), pack);

    static byte[] PackWith(params (string Path, string Text)[] files) => Compress(ZipOf(files));

    static byte[] ZipOf(params (string Path, string Text)[] files)
    {
        using var stream = new MemoryStream();
        using (var zip = new ZipArchive(stream, ZipArchiveMode.Create))
        {
            foreach (var (path, text) in files)
            {
                using var entry = zip.CreateEntry(path).Open();
                entry.Write(Encoding.UTF8.GetBytes(text));
            }
        }

        return stream.ToArray();
    }

    static byte[] Compress(byte[] zip)
    {
        using var stream = new MemoryStream();
        using (var brotli = new BrotliStream(stream, CompressionMode.Compress)) brotli.Write(zip);
        return stream.ToArray();
    }

    void Answer(HttpListenerContext context)
    {
        byte[] answer = m_served;
        context.Response.StatusCode = answer.Length > 0 ? 200 : 404;
        context.Response.Close(answer, willBlock: true);
    }
}
