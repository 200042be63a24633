using Engine.Loop;

namespace Foundation.Tests;

public class DocumentDbTests : StorageTest
{
    string DbPath => PathOf("notes.db");

    [Fact]
    public void Documents_survive_a_restart_in_the_order_of_their_last_write()
    {
        using (var db = new DocumentDb(DbPath))
        {
            Assert.True(Put(db, "a", 1));
            Assert.True(Put(db, "b", 2));
            Assert.True(Put(db, "c", 3));
            Assert.False(Put(db, "a", 4));
            Assert.True(db.Delete("b"));
            Assert.False(db.Delete("b"));
            Assert.Equal((2, 2), (db.Count, db.DeletedCount));
        }

        using var again = new DocumentDb(DbPath);
        long length = new FileInfo(DbPath).Length;
        again.TruncateAndDefragment();
        Assert.Equal((2, 0), (again.Count, again.DeletedCount));
        Assert.True(new FileInfo(DbPath).Length < length);
        Assert.Equal([("c", 3), ("a", 4)], again.All<Note>().Select(entry => (entry.Key, entry.Value.Number)));
        Assert.Equal([4], again.GetLast<Note>(1).Select(note => note.Number));
        Assert.Equal([3], again.GetLast<Note>(9, note => note.Number < 4).Select(note => note.Number));
        Assert.Empty(again.GetLast<Note>(0));
    }

    [Fact]
    public void A_deleted_document_stays_deleted_when_the_end_of_the_file_is_lost()
    {
        using (var db = new DocumentDb(DbPath))
        {
            Put(db, "other", 0);
            Put(db, "a", 1);
            Put(db, "a", 2);
            db.Delete("a");
        }

        File.WriteAllBytes(DbPath, File.ReadAllBytes(DbPath)[..^3]);
        using var again = new DocumentDb(DbPath);
        Assert.Equal(["other"], again.All<Note>().Select(entry => entry.Key));
        TakeProblems();
    }

    [Fact]
    public void The_format_of_the_file_stays_as_it_is()
    {
        using (var db = new DocumentDb(DbPath)) Put(db, "é", 7);

        byte[] bytes = File.ReadAllBytes(DbPath);
        byte[] value = [17, 0, 0, 0, 0x10, .. "Number\0"u8, 7, 0, 0, 0, 0];
        Assert.Equal([36, 0, 0, 0, 0, 2, 0, 0, 0, .. "é"u8], bytes[..11]);
        Assert.Equal(Repeatable.Noon.UtcTicks, BitConverter.ToInt64(bytes, 11));
        Assert.Equal([17, 0, 0, 0, .. value], bytes[19..]);
    }

    [Fact]
    public void A_new_document_beyond_the_limit_drives_out_the_one_written_longest_ago()
    {
        using var db = new DocumentDb(DbPath, maxDocuments: 2);
        foreach (string key in (string[])["a", "b", "a", "c"]) Put(db, key, 1);

        Assert.Equal(["a", "c"], db.All<Note>().Select(entry => entry.Key));
    }

    [Fact]
    public void A_document_expires_after_its_time()
    {
        var clock = new ManualTimeProvider(DateTimeOffset.UnixEpoch);
        Time.Provider = clock;
        using var db = new DocumentDb(DbPath, TimeSpan.FromHours(1));
        Put(db, "old", 1);
        clock.Advance(TimeSpan.FromMinutes(40));
        Put(db, "new", 2);
        clock.Advance(TimeSpan.FromMinutes(40));

        Assert.Equal(2, db.Count);
        Assert.False(db.TryGet("old", out Note? _));
        Assert.Equal(["new"], db.All<Note>().Select(entry => entry.Key));
    }

    [Fact]
    public void Deleting_the_last_document_empties_the_file()
    {
        using var db = new DocumentDb(DbPath);
        Put(db, "a", 1);
        Put(db, "b", 2);

        Assert.Equal(2, db.DeleteWhere<Note>(note => note.Number < 5));
        Assert.Equal(0, new FileInfo(DbPath).Length);
    }

    [Fact]
    public void Keys_and_documents_have_a_largest_size()
    {
        using var db = new DocumentDb(DbPath);
        Assert.True(Put(db, new string('k', 4096), 1));
        Assert.Throws<ArgumentException>(() => Put(db, new string('k', 4097), 1));
        Assert.Throws<ArgumentException>(() => db.Put("big", new Picture { Bytes = new byte[33_554_432] }));
        Assert.Equal(1, db.Count);
        Assert.True(db.Put(null, new Note()));
        Assert.Equal(32, db.All<Note>()[^1].Key.Length);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(20)]
    [InlineData(30)]
    public void A_write_that_was_cut_short_costs_nothing_else(int missing)
    {
        using (var db = new DocumentDb(DbPath))
        {
            Put(db, "a", 1);
            Put(db, "b", 2);
        }
        using (var file = File.OpenWrite(DbPath)) file.SetLength(file.Length - missing);

        using (var db = new DocumentDb(DbPath))
        {
            Assert.Equal(["a"], db.All<Note>().Select(entry => entry.Key));
            Put(db, "c", 3);
        }
        Assert.Single(TakeProblems());
        using var again = new DocumentDb(DbPath);
        Assert.Equal(["a", "c"], again.All<Note>().Select(entry => entry.Key));
    }

    [Fact]
    public void A_replacement_that_was_cut_short_leaves_what_it_replaced()
    {
        using (var db = new DocumentDb(DbPath))
        {
            for (int i = 1; i <= 3; i++) Put(db, "only", i);
        }
        using (var file = File.OpenWrite(DbPath)) file.SetLength(file.Length - 5);

        using (var db = new DocumentDb(DbPath))
        {
            Assert.Equal(2, Assert.Single(db.All<Note>()).Value.Number);
            db.TruncateAndDefragment();
        }
        using (var db = new DocumentDb(DbPath))
        {
            Assert.Single(db.All<Note>());
            db.Delete("only");
        }
        using (var db = new DocumentDb(DbPath)) Assert.Equal(0, db.Count);
        Assert.Single(TakeProblems());
    }

    [Fact]
    public void Documents_behind_damaged_bytes_are_found_again()
    {
        using (var db = new DocumentDb(DbPath))
        {
            for (int i = 0; i < 100; i++) db.Put(i.ToString("D2"), new Picture { Bytes = new byte[1000] });
        }
        byte[] bytes = File.ReadAllBytes(DbPath);
        int recordLength = bytes.Length / 100;
        bytes.AsSpan(30 * recordLength, 1500).Fill(0x5A);
        File.WriteAllBytes(DbPath, bytes);

        using (var db = new DocumentDb(DbPath)) Assert.Equal(98, db.All<Picture>().Count);
        Assert.Single(TakeProblems());
        using (var db = new DocumentDb(DbPath)) Assert.Equal(98, db.All<Picture>().Count);
        Assert.Equal(98 * recordLength, new FileInfo(DbPath).Length);
    }

    [Fact]
    public void A_foreign_file_gives_way()
    {
        File.WriteAllText(DbPath, new string('x', 100_000));
        using var db = new DocumentDb(DbPath);
        Assert.Equal(0, db.Count);
        Assert.Equal(0, new FileInfo(DbPath).Length);
        Assert.Single(TakeProblems());
    }

    [Fact]
    public void A_deleted_document_never_comes_back()
    {
        using (var db = new DocumentDb(DbPath))
        {
            Put(db, "grant", 1);
            Put(db, "grant", 2);
            Put(db, "other", 3);
            db.Delete("grant");
        }
        for (int start = 0; start < 2; start++)
        {
            using var db = new DocumentDb(DbPath);
            Assert.False(db.Exists("grant"));
            db.TruncateAndDefragment();
        }
    }

    static bool Put(DocumentDb db, string key, int number) => db.Put(key, new Note { Number = number });

    sealed class Note
    {
        public int Number { get; set; }
    }

    sealed class Picture
    {
        public byte[] Bytes { get; set; } = [];
    }
}
