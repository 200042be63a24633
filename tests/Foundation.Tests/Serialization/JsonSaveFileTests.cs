using System.Text.Json;
using Engine.Loop;

namespace Foundation.Tests;

public class JsonSaveFileTests : StorageTest
{
    string SavePath => PathOf("saves/android/test.json");

    [Fact]
    public void Values_survive_a_restart_as_their_stored_text()
    {
        const string name = "Zoë \"the\\best\"\n\U0001F600 2024-01-01T00:00:00Z";
        using (var file = Open())
        {
            file.WriteInt("Int_Coin", -5);
            file.WriteBool("on", true);
            file.WriteFloat("volume", 0.7f);
            file.Write("a \"quoted\" key", name);
            file.Write("half an emoji", "\uD83D!");
            Save(file);
        }

        using var again = Open();
        Assert.Equal(-5, again.ReadInt("Int_Coin"));
        Assert.True(again.ReadBool("on"));
        Assert.Equal("0.70000", again.ReadString("volume"));
        Assert.Equal(name, again.ReadString("a \"quoted\" key"));
        Assert.Equal("\uFFFD!", again.ReadString("half an emoji"));
        Assert.False(again.IsDirty);
    }

    /// <summary>The main thread may be stuck in the middle of a payment, and then another one ends the program.</summary>
    [Fact]
    public void Another_thread_saves_what_the_last_frame_has_left()
    {
        using (var file = Open())
        {
            file.WriteInt("coins", 100);
            RunFrames(1);
            file.WriteInt("coins", 70);
            ManagedJobRunner.Run(App.Save).Complete();
        }

        using var again = Open();
        Assert.Equal(100, again.ReadInt("coins"));
    }

    [Theory]
    [InlineData(0)]     // not even the folder is there
    [InlineData(2)]     // there is a backup as well
    public void A_deleted_file_leaves_nothing_to_read(int saves)
    {
        using var file = Open();
        for (int i = 0; i < saves; i++)
        {
            file.WriteInt("coins", i);
            Save(file);
        }
        file.Delete();

        using var again = Open();
        Assert.False(again.HasKey("coins"));
    }

    [Fact]
    public void Files_written_by_others_are_read_too()
    {
        WriteSave("""{ "a": 1, "b": true, "c": "2024-05-01", "d": null, "e": { "f": 2.5 } }""");

        using var file = Open();

        Assert.Equal(["1", "1", "2024-05-01", null, "2.5"], ((string[])["a", "b", "c", "d", "f"]).Select(file.ReadString));
        Assert.Equal(["Failed to read value for key d, value is null"], TakeProblems());
    }

    [Fact]
    public void Keys_are_there_only_as_what_they_hold()
    {
        using var file = Open();
        file.WriteString("name", "abc");

        Assert.True(file.HasKey("name"));
        Assert.False(file.HasKey<long>("name"));
        Assert.False(file.HasKey<bool>("missing"));
        Assert.Throws<NullReferenceException>(() => file.ReadLong("missing"));
        Assert.True(file.DeleteKey("name"));
        Assert.False(file.DeleteKey("name"));
    }

    [Fact]
    public void Quitting_saves_what_nobody_asked_to_save()
    {
        using (var file = Open())
        {
            file.WriteInt("level", 2);
            App.Shutdown();
        }
        using var again = Open();
        Assert.Equal(2, again.ReadInt("level"));
    }

    [Fact]
    public void A_listener_that_throws_keeps_nothing_from_being_saved()
    {
        using var file = new JsonSaveFile("listened");
        file.Open();
        file.Saving += () => throw new InvalidOperationException("oops");
        file.WriteInt("coins", 5);
        file.SaveToDisk();
        file.WaitForPendingSave();
        Assert.False(file.IsDirty);
        Assert.Contains("oops", Assert.Single(TakeProblems()));
    }

    [Fact]
    public void What_every_save_should_contain_is_written_with_changes_during_a_write_too()
    {
        using var file = Open();
        file.WriteString("long", new string('x', 10_000_000));
        file.Saving += () => file.WriteInt("stamp", file.ReadInt("coins"));
        for (int coins = 1; coins <= 2; coins++)
        {
            file.WriteInt("coins", coins);
            file.SaveToDisk();
        }

        file.WaitForPendingSave();
        Assert.Equal((2, 2), (file.ReadInt("coins"), file.ReadInt("stamp")));
    }

    [Fact]
    public void What_was_asked_to_be_saved_during_a_write_survives_closing()
    {
        using (var file = Open())
        {
            file.WriteString("long", new string('x', 50_000_000));
            file.SaveToDisk();
            file.WriteInt("level", 2);
            file.SaveToDisk();
        }

        using var again = Open();
        Assert.True(again.HasKey("level"));
    }

    [Theory]
    [InlineData("")]
    [InlineData("\0\0\0\0\0\0")]
    [InlineData("hello world")]
    [InlineData("[1, 2]")]
    [InlineData("{\n    \"level\": \"3\",\n    \"coi")]
    [InlineData(null)]     // one letter has changed
    public void A_damaged_file_is_kept_aside_and_its_backup_has_the_same_content(string? damaged)
    {
        SaveLevels(1, 2);
        damaged ??= File.ReadAllText(SavePath).Replace("\"2\"", "\"3\"");
        WriteSave(damaged);

        using var again = Open();

        Assert.Equal(2, again.ReadInt("level"));
        Assert.Equal(damaged, File.ReadAllText(SavePath + ".damaged"));
        Assert.Equal("2", JsonDocument.Parse(File.ReadAllText(SavePath)).RootElement.GetProperty("level").GetString());
        Assert.DoesNotContain(TakeProblems(), line => line.Contains("coi") || line.Contains("hello"));
    }

    /// <summary>A folder in a cloud drive, say, while the game was left open at home.</summary>
    [Fact]
    public void What_another_computer_has_played_on_is_not_written_over()
    {
        using var leftOpen = Open();
        leftOpen.WriteInt("level", 1);
        Save(leftOpen);
        SaveLevels(2, 3);

        leftOpen.WriteInt("lives", 5);
        Save(leftOpen);

        Assert.True(leftOpen.IsOvertaken);
        Assert.Single(TakeProblems());
        using var again = Open();
        Assert.Equal(3, again.ReadInt("level"));
        again.WriteInt("level", 4);
        Save(again);
        Assert.False(again.IsOvertaken || again.IsDirty);
    }

    [Fact]
    public void Without_an_older_state_the_readable_values_count()
    {
        WriteSave("{\n    \"level\": \"3\",\n    \"coins\": \"12");

        using var file = Open();

        Assert.Equal(3, file.ReadInt("level"));
        Assert.False(file.HasKey("coins"));
        Assert.Equal(2, TakeProblems().Length);
    }

    [Fact]
    public void A_failed_write_keeps_the_old_file_and_is_tried_again()
    {
        using var file = Open();
        file.WriteInt("level", 1);
        Save(file);

        // A folder at the file's path makes the write fail.
        Directory.CreateDirectory(SavePath + ".tmp");
        file.WriteInt("level", 2);
        Save(file);
        Save(file);
        Assert.Contains("\"1\"", File.ReadAllText(SavePath));
        Assert.True(file.IsDirty && file.IsFailing);
        Assert.Single(TakeProblems());

        Directory.Delete(SavePath + ".tmp");
        Save(file);
        Assert.Contains("\"2\"", File.ReadAllText(SavePath));
        Assert.False(file.IsDirty || file.IsFailing);
    }

    [Fact]
    public void Where_the_file_cannot_be_replaced_the_newest_state_waits_beside_it()
    {
        Directory.CreateDirectory(SavePath);
        SaveLevels(1, 2);
        Assert.Single(TakeProblems());

        // A killed write leaves half a file, and then the backup is all there is.
        File.WriteAllText(SavePath + ".tmp", "{");
        using var file = Open();
        Assert.Equal((2, true), (file.ReadInt("level"), file.IsFailing));
        Directory.Delete(SavePath);
        Save(file);
        Assert.Contains("\"2\"", File.ReadAllText(SavePath));
        Assert.False(file.IsFailing);
        TakeProblems();
    }

    [Fact]
    public void A_backup_that_cannot_be_written_holds_nothing_up()
    {
        Directory.CreateDirectory(SavePath + ".bak");
        SaveLevels(1, 2);
        Assert.Contains("\"2\"", File.ReadAllText(SavePath));
        Assert.Single(TakeProblems());
    }

    static JsonSaveFile Open()
    {
        var file = new JsonSaveFile("test");
        file.Open();
        return file;
    }

    static void Save(JsonSaveFile file)
    {
        file.SaveToDisk();
        file.WaitForPendingSave();
    }

    static void SaveLevels(params int[] levels)
    {
        using var file = Open();
        foreach (int level in levels)
        {
            file.WriteInt("level", level);
            Save(file);
        }
    }

    void WriteSave(string text)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(SavePath)!);
        File.WriteAllText(SavePath, text);
    }
}
