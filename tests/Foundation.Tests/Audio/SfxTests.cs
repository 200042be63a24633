using Engine.Audio;
using Engine.Content;
using Engine.Maths;
using Foundation.Audio;

namespace Foundation.Tests.Audio;

public sealed class SfxTests : AudioTest
{
    [Theory]
    [InlineData(true, 1, 1, 0.4f)]
    [InlineData(true, 1, 0.5f, 0.2f)]
    [InlineData(true, 2, 1, 0.5f)] // never stronger than the clip
    [InlineData(true, 1, 0.001f, 0)]
    [InlineData(false, 1, 1, 0)]
    public void The_players_settings_and_the_strength_of_a_hit_scale_a_sound(bool enabled, float setting, float scale, float heard)
    {
        var hit = Sfx("", Clip(0.5f));
        SfxPlayer.Instance.PlaySfx(hit, 0);
        Sounds.Value = enabled;
        Volume.Value = setting;
        RunFrames(6);
        SfxPlayer.Instance.PlaySfx(hit, scale);
        Assert.Equal(heard, Hear());
    }

    [Fact]
    public void Switched_off_a_sound_ends_at_once()
    {
        SfxPlayer.Instance.PlaySfx(Sfx("", Clip(0.5f, 3)), 1);
        RunFrames(2);
        Sounds.Value = false;
        RunFrames(1);
        Assert.Equal(0, Hear());
    }

    [Fact]
    public void A_burst_of_hits_plays_once_and_copies_share_the_pause()
    {
        var hit = Sfx("", Clip(0.05f, 1));
        var copy = Sfx("""sourceAsset="sfx0" volume="5" """, Clip(0.9f));
        SfxPlayer.Instance.PlaySfx(hit, 1);
        SfxPlayer.Instance.PlaySfx(hit, 1);
        SfxPlayer.Instance.PlaySfx(copy, 1);
        Assert.Equal(0.04f, Hear());
        RunFrames(5);
        SfxPlayer.Instance.PlaySfx(copy, 1);
        SfxPlayer.Instance.PlaySfx(hit, 1);
        Assert.Equal(0.08f, Hear());
    }

    [Theory]
    [InlineData(5, 0.05f, 0.2f, 0.2f)]
    [InlineData(10, 0.1f, 0.4f, 0.6f)] // 0.8, if they simply added up
    public void Loud_sounds_that_come_all_at_once_make_each_other_softer(int count, float strength, float least, float most)
    {
        for (int i = 0; i < count; i++) SfxPlayer.Instance.PlaySfx(Sfx("", Clip(strength, 0.5)), 1);
        Assert.InRange(Hear(), least, most);
        RunFrames(90);
        SfxPlayer.Instance.PlaySfx(Sfx("", Clip(0.25f)), 1);
        Assert.Equal(0.2f, Hear());
    }

    [Fact]
    public void An_explosion_is_heard_over_many_soft_hits()
    {
        for (int i = 0; i < 10; i++) SfxPlayer.Instance.PlaySfx(Sfx("", Clip(0.05f, 0.5)), 1);
        float hits = Hear();
        SfxPlayer.Instance.PlaySfx(Sfx("", Clip(0.2f, 0.5)), 1);
        Assert.InRange(Hear() - hits, 0.13f, 0.17f);
    }

    [Fact]
    public void A_plain_clip_has_a_pause_of_its_own()
    {
        var clip = Clip(0.1f, 1);
        SfxPlayer.Instance.PlaySfx(clip, 1, 1);
        RunFrames(7); // 0.117 s
        SfxPlayer.Instance.PlaySfx(clip, 1, 1);
        Assert.Equal(0.08f, Hear());
        SfxPlayer.Instance.PlaySfx(clip, 1, 1);
        Assert.Equal(0.16f, Hear());
    }

    [Fact]
    public void Takes_come_as_often_as_their_weights_say_and_vary_within_their_bounds()
    {
        Rng.Shared = new Rng(1);
        File.WriteAllText(PathOf("hit.xml"), """
            <SfxAsset volume="0.5" volumeVariance="0.1" pitchVariance="0.06">
              <AudioDataList><Item weight="3"/><Item weight="1"><Data volume="2"/></Item><Item weight="0"/></AudioDataList>
            </SfxAsset>
            """);
        var hit = Assets.Load<SfxAsset>("hit");
        int seconds = 0;
        for (int i = 0; i < 1000; i++)
        {
            Assert.True(hit.GetClip(out _, out float volume, out float pitch));
            Assert.InRange(pitch, 0.94f, 1.06f);
            Assert.True(volume is (>= 0.45f and <= 0.55f) or (>= 0.9f and <= 1.1f), $"{volume}");
            if (volume > 0.8f) seconds++;
        }

        Assert.InRange(seconds, 200, 300);
        Assert.False(Sfx("").GetClip(out _, out _, out _));
    }

    [Fact]
    public void Sources_are_given_back_and_what_finds_none_is_dropped()
    {
        for (int round = 0; round < 2; round++)
        {
            for (int i = 0; i < 33; i++) SfxPlayer.Instance.PlaySfx(Clip(1 / 64f), 1, 1);
            Assert.Equal(0.4f, Hear());
            RunFrames(6);
        }
    }

    [Fact]
    public void A_looped_sound_always_plays_and_ends_in_time()
    {
        for (int i = 0; i < 32; i++) SfxPlayer.Instance.PlaySfx(Clip(0.0001f, 60), 1, 1);
        var loop = SfxPlayer.Instance.PlaySfxLooped(Sfx("", Clip(0.5f, 0.01)), 0.51f);
        RunFrames(29);
        Assert.False(loop.IsCompleted);
        Assert.Equal(0.4f, Hear());
        RunFrames(2);
        Assert.True(loop.IsCompleted);
        Assert.Equal(0, Hear());
    }

    [Fact]
    public void A_source_given_back_twice_is_reported_and_lent_once()
    {
        AudioSource source;
        using (SfxPlayer.Instance.RentSource(out source)) source.Clip = Clip(0.1f);
        Assert.Null(source.Clip);
        SfxPlayer.Instance.ReturnSource(source);
        Assert.Contains("is already in the pool", Assert.Single(TakeProblems()));
    }
}
