using System.IO.Compression;
using System.Security.Cryptography;
using System.Text.Json;
using DorvoBrumo.Backend;
using Engine.Loop;
using Foundation;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Communication.HubDtos.Client;

namespace Driver;

/// <summary>Plays against the test server, whose state lasts for the whole script.</summary>
static class ServerCommands
{
    [Command("server start", "before each start that is to be online; later, the server comes back", BeforeStart = true)]
    static void Start(Session session) => ScriptServer.Start(session).ComeBack();

    [Command("server stop", "it goes away, and all connections break", BeforeStart = true)]
    static void Stop(Session session) => ScriptServer.Stop(session);

    [Command("server sync", "plays until the game is connected, has the server's settings, and its save is the server's")]
    static void Sync(Session session) => ScriptServer.Sync(session);

    [Command("server set KEY VALUE...", "a remote setting, which is pushed to the game", BeforeStart = true)]
    static void Set(Session session, string key, string value) => SetRemote(session, key, value);

    [Command("server unset KEY", BeforeStart = true)]
    static void Unset(Session session, string key) => SetRemote(session, key, null);

    [Command("server save KEY VALUE...", "as if another device of the account had saved it; the level's key is \"level\"")]
    static void Save(Session session, string key, string value) =>
        ScriptServer.Running.WriteSave(BackendService.Instance.PlayerId, key, value);

    [Command("server push news JSON...", "adds an item to the news, by the names that it has in JSON", BeforeStart = true)]
    static void PushNews(Session session, string json)
    {
        var item = JsonSerializer.Deserialize<NewsItemDto>(json)!;
        ScriptServer.Running.Change(state => state.News.Add(item));
        ScriptServer.Push(session, games => games.OnNewsReceived(new OnNewsReceivedDto(item)));
    }

    [Command("server push shop JSON...", "replaces the storefront", BeforeStart = true)]
    static void PushShop(Session session, string json)
    {
        var shop = JsonSerializer.Deserialize<GetShopResponseDto>(json)!;
        ScriptServer.Running.Change(state => state.Shop = shop);
        ScriptServer.Push(session, games => games.OnShopUpdated(shop));
    }

    [Command("server levels FOLDER", "publishes a level pack of a folder, named from the top of the working copy")]
    static void Levels(Session session, string folder)
    {
        using var zip = new MemoryStream();
        ZipFile.CreateFromDirectory(Path.Combine(App.ContentFolder, "..", folder), zip);
        using var pack = new MemoryStream();
        using (var brotli = new BrotliStream(pack, CompressionLevel.Fastest)) zip.WriteTo(brotli);
        byte[] bytes = pack.ToArray();
        ScriptServer.Running.Change(state => state.LevelPack = bytes);
        var entry = new
        {
            buildNumber = BuildParameters.Instance.BuildNumberInt,
            url = ScriptServer.Running.PackUrl,
            sha256 = Convert.ToHexString(SHA256.HashData(bytes)),
            sizeBytes = bytes.Length,
        };
        SetRemote(session, "remote_level_manifest_android", JsonSerializer.Serialize(new[] { entry }));
    }

    [Command("server delay SPAN", "of every answer from now on, such as 20s; 0s for none", BeforeStart = true)]
    static void Delay(Session session, TimeSpan span) => ScriptServer.Running.Faults.Delay = span;

    [Command("server drop CALL", "the next such call takes effect but its answer is lost, such as UpdatePlayerSave",
        BeforeStart = true)]
    static void Drop(Session session, string call) => ScriptServer.Running.Faults.DropNextAnswer(call);

    [Command("server refuse CALL CODE", "the next such call fails with this error code", BeforeStart = true)]
    static void Refuse(Session session, string call, int code) => ScriptServer.Running.Faults.RefuseNext(call, code);

    [Command("server flaky SEED SHARE", "this share of all calls crashes, and as many lose their answer; 0 mends it",
        BeforeStart = true)]
    static void Flaky(Session session, int seed, float share) => ScriptServer.Running.Faults.FailAtRandom(seed, share);

    [Command("server mend", "it is there and answers again, whatever was to fail")]
    static void Mend(Session session) => ScriptServer.Running.Faults.Clear();

    [Command("server cut", "its connections break")]
    static void Cut(Session session) => ScriptServer.Cut(session);

    [Command("server refuse tokens", "all sessions are revoked, and their connections break", BeforeStart = true)]
    static void RefuseTokens(Session session)
    {
        ScriptServer.Running.Change(state => state.RevokeSessions());
        ScriptServer.Cut(session);
    }

    [Topic("server", "connected, player, accounts, calls, save (by its keys there)", OnRequest = true)]
    static object Server()
    {
        var backend = BackendService.Instance;
        return ScriptServer.Running.Read(state => new
        {
            Connected = backend.IsPlayerReady,
            Player = backend.PlayerId,
            Accounts = state.Accounts.Count,
            Calls = ScriptServer.Running.Calls.ToArray(),
            Save = state.Accounts.GetValueOrDefault(backend.PlayerId)?.Save?.Data,
        });
    }

    static void SetRemote(Session session, string key, string? value)
    {
        var server = ScriptServer.Running;
        server.Change(state => state.SetRemote(key, value));
        ScriptServer.Push(session, games => games.OnRemoteConfigChanged(server.Read(state => state.RemoteConfig())));
    }
}
