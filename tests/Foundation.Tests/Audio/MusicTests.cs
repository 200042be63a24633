using Engine.Audio;
using Engine.Content;
using Engine.Objects;
using Foundation.Audio;

namespace Foundation.Tests.Audio;

/// <summary>Each piece has its own constant sample value, so that the output shows which one plays.</summary>
public sealed class MusicTests : AudioTest
{
    readonly Dictionary<string, AudioClip> m_clips = new()
    {
        ["main"] = Clip(0.25f, 2),
        ["gameplay"] = Clip(0.5f, 2),
        ["event"] = Clip(0.75f, 2),
        ["once"] = Clip(0.125f, 1),
        ["blip"] = Clip(0.625f, 0.2),
    };

    readonly BoolVariable m_enabled = DataAsset.Create<BoolVariable>("Bool_MusicEnabled");
    readonly FloatVariable m_volume = DataAsset.Create<FloatVariable>("Float_MusicVolume");
    readonly MusicService m_music = new() { VolumeMultiplier = 1 };

    public MusicTests()
    {
        Assets.AddLoader(path => m_clips.GetValueOrDefault(path));
        (m_music.MusicEnabled, m_music.GlobalMusicVolume) = (m_enabled, m_volume);
        m_music.Entries =
            [.. m_clips.Keys.Append("lost").Select(name => new MusicEntry { Name = name, AudioClipReference = new(name) })];
        var loader = new SceneObject("services");
        loader.SetActive(false);
        loader.Add<ServiceLoader>().Managers.Add(m_music);
        loader.SetActive(true);
        RunFrames(8);
    }

    protected override IEnumerable<Variable> OtherVariables()
    {
        m_enabled.DefaultValue = true;
        m_volume.DefaultValue = 1;
        return [m_enabled, m_volume];
    }

    [Fact]
    public void Music_fades_over_and_loops_without_a_gap()
    {
        Play("main");
        Assert.Equal(0.25f, Hear());
        Heard.Clear();
        Play("main");
        RunFrames(150);
        Assert.All(Heard, static s => Assert.Equal(0.25f, s, 3));

        m_music.PlayAsync("gameplay").Forget();
        RunFrames(17);
        Assert.Equal(0.375f, Heard[^1], 0.02f);
        RunFrames(20);
        Assert.Equal(0.5f, Hear());
        Assert.Equal("gameplay", m_music.CurrentMusicName);
    }

    [Theory]
    [InlineData("once", 1)]
    [InlineData("blip", 0.2)] // shorter than the time in which the next piece is made ready
    public void After_a_piece_that_plays_once_the_wanted_one_follows_on_the_sample(string once, double seconds)
    {
        Play("main");
        Heard.Clear();
        m_music.PlayOnceAsync(once).Forget();
        RunFrames(100);
        float value = once == "once" ? 0.125f : 0.625f;
        int first = Heard.FindIndex(s => MathF.Round(s, 3) == value), last = Heard.FindLastIndex(s => MathF.Round(s, 3) == value);
        Assert.Equal((int)(seconds * Frequency), last - first + 1, 800.0);
        Assert.All(Heard[(last + 1)..], static s => Assert.Equal(0.25f, s, 3));
        Assert.Equal("main", m_music.CurrentMusicName);
    }

    [Fact]
    public void A_piece_laid_over_the_base_stays_until_it_is_taken_away()
    {
        Play("main");
        m_music.SetOverrideMusic("event");
        RunFrames(40);
        Play("gameplay");
        Assert.Equal(0.75f, Hear());
        m_music.PlayOnceAsync("once").Forget();
        RunFrames(90);
        Assert.Equal(0.75f, Hear());
        m_music.SetOverrideMusic(null);
        RunFrames(40);
        Assert.Equal(0.5f, Hear());
    }

    [Fact]
    public void Of_several_requests_during_a_switch_the_last_one_counts()
    {
        m_music.PlayAsync("main").Forget();
        m_music.PlayAsync("gameplay").Forget();
        m_music.PlayOnceAsync("once").Forget();
        m_music.PlayAsync("event").Forget();
        RunFrames(100);
        Assert.Equal(0.75f, Hear());
    }

    [Fact]
    public void A_piece_that_is_taken_away_while_it_fades_in_gives_way_to_the_base_again()
    {
        Play("main");
        m_music.SetOverrideMusic("event");
        RunFrames(10);
        m_music.SetOverrideMusic(null);
        RunFrames(80);
        Assert.Equal(0.25f, Hear());
    }

    [Fact]
    public void Muted_music_goes_on_where_it_stood()
    {
        short[] samples = [.. Enumerable.Repeat((short)8192, Frequency), .. Enumerable.Repeat((short)16384, Frequency)];
        m_clips["main"] = new AudioClip("main", samples, 1, Frequency);
        Play("main");
        m_enabled.Value = false;
        RunFrames(80);
        Assert.Equal(0, Hear());
        m_enabled.Value = true;
        RunFrames(2);
        Assert.Equal(0.25f, Hear());
        m_music.OnFocus(false);
        RunFrames(80);
        Assert.Equal(0, Hear());
        m_music.OnFocus(true);
        RunFrames(2);
        Assert.Equal(0.25f, Hear());
        RunFrames(30);
        Assert.Equal(0.5f, Hear());
    }

    [Fact]
    public void A_piece_that_resumes_goes_on_where_it_was_left()
    {
        short[] samples = [.. Enumerable.Repeat((short)8192, Frequency), .. Enumerable.Repeat((short)16384, Frequency)];
        m_clips["main"] = new AudioClip("main", samples, 1, Frequency);
        m_music.Entries.Find(static entry => entry.Name == "main")!.Resumes = true;
        Play("main");
        Assert.Equal(0.25f, Hear());
        Play("event");
        Play("main");
        Assert.Equal(0.5f, Hear());
    }

    [Fact]
    public void Only_the_piece_that_plays_stays_loaded()
    {
        foreach (string name in (string[])["main", "gameplay", "event"]) Play(name);
        Assert.Equal(m_clips["event"], Assert.Single(Assets.Loaded<AudioClip>()));
    }

    [Fact]
    public void Music_steps_back_under_a_jingle_and_follows_the_scripts()
    {
        Play("gameplay");
        SfxPlayer.Instance.PlaySfx(Sfx("""ducksMusic="true" """, Clip(0.01f, 1)), 1);
        RunFrames(20);
        Assert.Equal(0.258f, Heard[^1], 3);
        RunFrames(80);
        Assert.Equal(0.5f, Hear());

        m_music.AnimateScriptingVolume(0.5f, 0.5f).Forget();
        RunFrames(15);
        Assert.Equal(0.375f, Heard[^1], 0.02f);
        RunFrames(20);
        Assert.Equal(0.25f, Hear());
        m_music.SetScriptingVolume(0.1f);
        Assert.Equal(0.05f, Hear());
    }

    [Theory]
    [InlineData("", 0.01f, 0.2f)]
    [InlineData("""ducksMusic="true" """, 0.4f, 0.4f)]
    public void A_jingle_is_heard_in_full_over_the_collapse_that_brought_it(string attributes, float least, float most)
    {
        for (int i = 0; i < 4; i++) SfxPlayer.Instance.PlaySfx(Sfx("", Clip(0.9f)), 1);
        RunFrames(5);
        SfxPlayer.Instance.PlaySfx(Sfx(attributes, Clip(0.5f, 1)), 1);
        Assert.InRange(Hear(), least, most);
    }

    [Fact]
    public void What_cant_be_played_is_said_and_leaves_the_rest_playing()
    {
        Play("main");
        Play(" ");
        Play("unknown");
        Play("lost");
        Assert.Equal(0.25f, Hear());
        Play("gameplay");
        Assert.Equal(0.5f, Hear());
        Assert.Collection(
            TakeProblems(),
            static p => Assert.Contains("Music name is empty", p),
            static p => Assert.Contains("Music entry not found: unknown", p),
            static p => Assert.Matches("Failed to play music: lost <- .*There is no usable AudioClip \"lost\"", p));
    }

    void Play(string name)
    {
        m_music.PlayAsync(name).Forget();
        RunFrames(40);
    }
}
