/*
 * Exercises Config together with GlobalSave beneath it: what a write leaves in the save as text,
 * which repository answers a read, and who is told about a change. Listeners add what they hear to
 * m_heard, and TakeProblems hands over the logged problems and empties the log, so a test can take
 * them in stages. FixedRepository stands in for remote and cloud sources, whose order and required
 * read flags decide whether a local value is seen. To imitate a restart, the save must go to disk
 * before StartAgain.
 */
using System.Diagnostics.CodeAnalysis;

namespace Foundation.Tests;

public class ConfigTests : StorageTest
{
    readonly List<string> m_heard = [];

    [Fact]
    public void A_setting_is_stored_and_its_listeners_hear_of_changes_only()
    {
        // No value exists yet, so adding the listener calls nobody. The first Set then reports the
        // type's default as the old value, "0 > 5"; the equal 5 is silent, and 8 is stored without
        // being announced because of DontNotify.
        Config.AddListener<int>("coins", Hear);
        Config.Set("coins", 5);
        Config.Set("coins", 5);
        Config.Set("coins", 7);
        Config.Set("coins", 8, ConfigFlags.DontNotify);

        Assert.Equal(["0 > 5", "5 > 7"], m_heard);
        Assert.Equal(8, Config.Get<int>("coins"));
        Assert.Equal("8", GlobalSave.ReadString("coins"));
    }

    [Fact]
    public void A_mapped_object_is_stored_by_its_name_and_comes_back_as_itself()
    {
        var calm = new Theme(1);
        Config.Mapper.Add("theme", "calm", calm);
        Config.Set("theme", calm);
        Assert.Equal("calm", GlobalSave.ReadString("theme"));
        Assert.Same(calm, Config.Get<Theme>("theme"));
        Assert.Equal("calm", Config.Get<string>("theme"));

        // The copy equals calm as a record but is another object. It is written as JSON instead of
        // "calm", so the mapper recognises an object by reference, not by equality.
        Config.Set("theme", calm with { });
        Assert.Equal("""{"Hue":1}""", GlobalSave.ReadString("theme"));
    }

    [Fact]
    public void Only_persistent_settings_survive_a_restart()
    {
        Config.Set("saved", "a");
        Config.Set("for now", "b", ConfigFlags.DontSave);
        GlobalSave.SaveToDisk();

        StartAgain();

        Assert.Equal("a", Config.Get("saved", "none"));
        Assert.Equal("none", Config.Get("for now", "none"));
        // With ConfigFlags.None the lookup misses the value that Get has just found, so the flags
        // passed in decide whether the saved value is asked for.
        Assert.False(Config.TryGet("saved", ConfigFlags.None, out string? _));
    }

    [Fact]
    public void A_default_stands_behind_a_saved_value_and_never_replaces_one()
    {
        Config.Set("speed", 1f, ConfigFlags.DontSave);
        Config.Set("speed", 2.5f);
        // The key already has a value and no override flag is given, so 3 is refused with the one
        // logged problem, and the read still yields the saved 2.5 rather than the unsaved 1.
        Config.Set("speed", 3f, ConfigFlags.Runtime);

        Assert.Equal(2.5f, Config.Get<float>("speed"));
        Assert.Equal(["Config value for key speed already exists and override flag is not set"], TakeProblems());
        // Delete has to remove the unsaved 1 as well as the saved 2.5, or Exists would still find
        // the key.
        Assert.True(Config.Delete("speed"));
        Assert.False(Config.Exists("speed"));
    }

    [Fact]
    public void A_remote_value_hides_local_ones_and_says_so()
    {
        // A lower order is asked first: -11 puts this repository before the local ones. Its "abc"
        // is there to fail as an int, its "9" to succeed.
        var remote = new FixedRepository(-11, ConfigFlags.None, ("coins", "abc"), ("lives", "9"));
        Config.AddRepo(remote);
        Config.Set("lives", 3);

        Assert.Equal(9, Config.Get<int>("lives"));
        Assert.StartsWith(
            "Config value for key lives was set to 3 but it's overridden as 9 by FixedRepository. Old value exists: True",
            Assert.Single(TakeProblems()));
        // The remote value can't be deleted from here, so the key lives on and Delete answers
        // false.
        Assert.False(Config.Delete("lives"));

        // Remote text that is no number doesn't count, and is reported once.
        GlobalSave.WriteInt("coins", 12);
        Assert.Equal(12, Config.Get<int>("coins"));
        Assert.Equal(12, Config.Get<int>("coins"));
        Assert.StartsWith("Failed to parse config value for key coins to type Int32, abc", Assert.Single(TakeProblems()));
    }

    [Fact]
    public void The_cloud_save_is_asked_only_when_the_flags_say_so()
    {
        // The repository requires ConfigFlags.Sync for reading. Get and Exists reach it without
        // being given flags, while the TryGet without flags passes it by and returns false.
        Config.AddRepo(new FixedRepository(-5, ConfigFlags.Sync, ("coins", "5")));

        Assert.Equal(5, Config.Get<int>("coins"));
        Assert.False(Config.TryGet("coins", out int _));
        Assert.True(Config.Exists("coins"));
    }

    [Fact]
    public void Listeners_hear_newest_first_in_their_own_type_and_a_failing_one_harms_nobody()
    {
        Config.Set("level", 4L);
        // The stored value is a long, yet an int listener gets it converted. Added with the
        // default invokeImmediately, it is called at once with the current value on both sides, "4
        // > 4".
        Config.AddListener<int>("level", Hear);
        Config.AddListener<int>("level", (_, _) => throw new InvalidOperationException("broken"), invokeImmediately: false);
        Config.AddListener<string>("level", (before, now) => m_heard.Add($"text {before} > {now}"), invokeImmediately: false);
        Config.AddListener<DateTime>("level", (_, _) => m_heard.Add("no date"), invokeImmediately: false);

        // Going from newest to oldest, the DateTime listener is skipped with a problem, the text
        // one hears "4 > 5", the third throws, and Hear still gets its turn last.
        Config.Set("level", 5L);

        Assert.Equal(["4 > 4", "text 4 > 5", "4 > 5"], m_heard);
        var problems = TakeProblems();
        Assert.Contains(problems, line => line.StartsWith("Listener type DateTime does not match the value type Int64"));
        Assert.Contains(problems, line => line.EndsWith("broken"));

        m_heard.Clear();
        Config.RemoveListener<int>("level", Hear);
        Config.Set("level", 6L);
        Assert.DoesNotContain("5 > 6", m_heard);
        // The broken listener and the DateTime one are still registered and complain about 6 too;
        // taking their problems keeps them from being left over at the end of the test.
        TakeProblems();
    }

    [Fact]
    public void A_value_that_arrives_later_is_announced_unless_it_is_hidden()
    {
        var remote = new FixedRepository(-11, ConfigFlags.None, ("ads", "7"));
        Config.AddRepo(remote);
        Config.AddListener<int>("ads", Hear, invokeImmediately: false);
        // The announcement carries the current value as both old and new, hence "7 > 7". The next
        // one comes from order 0 while order -11 holds the key, so nobody hears of 8.
        Config.NotifyValueAvailable(remote, "ads", "7");
        Config.NotifyValueAvailable(new FixedRepository(0, ConfigFlags.None), "ads", "8");

        Assert.Equal(["7 > 7"], m_heard);
    }

    [Fact]
    public void An_unreadable_value_of_the_server_is_not_announced_as_zero()
    {
        var remote = new FixedRepository(-11, ConfigFlags.None, ("ads", "seven"));
        Config.AddRepo(remote);
        Config.AddListener<int>("ads", Hear, invokeImmediately: false);
        // The text can't become an int, so the listener is passed over with a type mismatch in the
        // log instead of being called with the default 0.
        Config.NotifyValueAvailable(remote, "ads", "seven");

        Assert.Empty(m_heard);
        Assert.StartsWith("Listener type Int32 does not match the value type String", Assert.Single(TakeProblems()));
    }

    [Fact]
    public void A_listener_that_removes_an_older_one_is_called_once_and_the_other_not_at_all()
    {
        Config.AddListener<int>("level", Hear);
        Config.AddListener<int>("level", (_, _) => m_heard.Add("middle"));
        // Added last, so called first. It removes Hear while the notification is under way, and
        // Hear must then be skipped although it was registered when Set began; "middle", between
        // them, must not be lost or called twice.
        Config.AddListener<int>("level", (_, _) =>
        {
            m_heard.Add("newest");
            Config.RemoveListener<int>("level", Hear);
        });

        Config.Set("level", 5);

        Assert.Equal(["newest", "middle"], m_heard);
    }

    [Fact]
    public void Blank_keys_are_thrown_on_read_and_logged_on_write()
    {
        Assert.Throws<ArgumentException>(() => Config.Get<bool>(" "));
        Config.Set("", 5);
        // Null is kept as the text "_null_", and a string read returns that text rather than null.
        // The blank key above is stored nowhere, as GetKeys shows.
        Config.Set<string?>("name", null);

        Assert.Equal("_null_", Config.Get<string>("name"));
        Assert.Equal(2, TakeProblems().Length);
        var keys = new List<string>();
        Config.GetKeys(keys);
        Assert.Equal(["name"], keys);
    }

    /// <summary>
    /// A named method rather than a lambda, because RemoveListener needs an equal delegate, and two
    /// made from the same method and instance are equal.
    /// </summary>
    void Hear(int before, int now) => m_heard.Add($"{before} > {now}");

    sealed class FixedRepository(int order, ConfigFlags readFlags, params (string Key, string Value)[] values) : IConfigReader
    {
        public int Order => order;
        public ConfigFlags RequiredFlags => ConfigFlags.None;
        public ConfigFlags RequiredReadFlags => readFlags;
        public void GetKeys(List<string> keys) => keys.AddRange(values.Select(each => each.Key));
        public bool KeyExists(string key) => TryRead(key, out _);

        /// <summary>
        /// For an unknown key FirstOrDefault yields a tuple of nulls, so the value is null and the
        /// result false. If a key is given twice, the first pair wins.
        /// </summary>
        public bool TryRead(string key, [NotNullWhen(true)] out string? value) =>
            (value = values.FirstOrDefault(each => each.Key == key).Value) != null;
    }

    sealed record Theme(int Hue);
}
