using System.IO.Compression;
using Engine.Objects;

namespace Foundation.Tests;

public class LocalCacheTests : StorageTest
{
    [Fact]
    public void Records_survive_a_restart_with_all_that_they_hold()
    {
        var sent = new DateTime(2024, 5, 1, 12, 30, 0, DateTimeKind.Utc);
        var record = new Grant { Id = "g1", Sent = sent, Items = { ["hat"] = 2 }, Tags = ["a", "b"], Nested = new Grant() };
        Assert.True(new LocalCache<Grant>("grants").CreateOrUpdate("g1", record));

        StartAgain();

        var cache = new LocalCache<Grant>("grants");
        var read = cache.Get("g1");
        Assert.Equal(("g1", sent, 2, "b"), (read.Id, read.Sent, read.Items["hat"], read.Tags[1]));
        Assert.NotNull(read.Nested);
        Assert.Throws<KeyNotFoundException>(() => cache.Get("g2"));
        Assert.True(File.Exists(PathOf("db/v7/grants.db")));
    }

    [Fact]
    public void A_write_is_logged_only_on_request()
    {
        var cache = new LocalCache<Grant>("grants");
        cache.CreateOrUpdate("quiet", new Grant());
        cache.CreateOrUpdate("loud", new Grant(), log: true);
        Assert.StartsWith("Upserted document with id loud in collection grants, document: ",
            Assert.Single(LogMessages, line => line.StartsWith("Upserted")));
    }

    [Fact]
    public void Caches_of_one_name_share_their_records()
    {
        var first = new LocalCache<Grant>("grants", maxDocuments: 2);
        var second = new LocalCache<Grant>("grants", maxDocuments: 9);
        second.CreateOrUpdate(["a", "b", "c"], [new Grant { Id = "1" }, new Grant { Id = "2" }]);
        second.CreateOrUpdate("d", new Grant { Id = "3" });

        Assert.Equal(["2", "3"], first.GetAll().Select(grant => grant.Id));
        Assert.Equal(["3"], first.GetLast(1).Select(grant => grant.Id));
        Assert.Equal(1, first.DeleteWhere(grant => grant.Id == "2"));
        first.Clear();
        Assert.False(second.Any());
    }

    [Fact]
    public void A_transaction_changes_what_it_can_read_and_nothing_else()
    {
        new LocalCache<Other>("grants").CreateOrUpdate("odd", new Other { Items = 5 });
        var cache = new LocalCache<Grant>("grants");

        cache.Transaction(["new"], grant => grant ?? new Grant { Id = "made" });
        Assert.Equal("made", cache.Get("new").Id);

        Assert.Throws<InvalidDataException>(() => cache.Transaction(["odd"], _ => new Grant()));
        Assert.Equal(5, new LocalCache<Other>("grants").Get("odd").Items);
        Assert.Single(TakeProblems());
    }

    [Fact]
    public void The_game_does_not_start_without_its_records()
    {
        LocalDatabaseService.CheckFiles();
        _ = new LocalCache<Grant>("grants");
        LocalDatabaseService.CheckFiles();
        LocalDatabaseService.Close("grants");
        using var held = File.Open(PathOf("db/v7/grants.db"), FileMode.Open, FileAccess.Read, FileShare.None);
        Assert.Throws<IOException>(LocalDatabaseService.CheckFiles);
    }

    [Fact]
    public void All_databases_can_be_exported_while_they_are_open()
    {
        new LocalCache<Grant>("grants").CreateOrUpdate("a", new Grant());
        using var archive = ZipFile.OpenRead(LocalDatabaseService.ExportDatabases());
        Assert.Equal(["grants.db"], archive.Entries.Select(entry => entry.FullName));
    }

    [Fact]
    public void Databases_of_older_versions_are_removed_at_the_start()
    {
        foreach (string version in (string[])["v5", "v6", "v7"]) Directory.CreateDirectory(PathOf("db/" + version));
        DataAsset.Create<LocalDatabaseService>().OnCreate();
        Assert.Equal(["v7"], Directory.GetDirectories(PathOf("db")).Select(Path.GetFileName));
    }

    [Fact]
    public void Deleting_all_databases_leaves_open_caches_usable()
    {
        var cache = new LocalCache<Grant>("grants");
        cache.CreateOrUpdate("a", new Grant());
        File.WriteAllText(PathOf("db/v7/closed.db"), "");

        LocalDatabaseService.DeleteAll();

        Assert.False(cache.Any());
        Assert.False(File.Exists(PathOf("db/v7/closed.db")));
        cache.CreateOrUpdate("b", new Grant());
        StartAgain();
        Assert.True(new LocalCache<Grant>("grants").Exists("b"));
    }

    sealed class Grant
    {
        public string Id { get; set; } = "";
        public DateTime Sent { get; set; }
        public Dictionary<string, int> Items { get; set; } = [];
        public List<string> Tags { get; set; } = [];
        public Grant? Nested { get; set; }
    }

    sealed class Other
    {
        public int Items { get; set; }
    }
}
