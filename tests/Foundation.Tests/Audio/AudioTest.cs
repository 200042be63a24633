using Engine.Audio;
using Engine.Content;
using Engine.Loop;
using Engine.Objects;
using Foundation.Audio;

namespace Foundation.Tests.Audio;

/// <summary>Base of audio tests: the game's sound settings, generated clips, and a recording of the mixer's output.</summary>
public abstract class AudioTest : StorageTest
{
    protected const int Frequency = AudioMixer.Frequency;

    protected AudioTest()
    {
        App.ContentFolder = Folder;
        AudioMixer.Connect(openDevice: false);
        AudioMixer.Mixed += Listen;
        Sounds = DataAsset.Create<BoolVariable>("Bool_SoundsEnabled");
        Sounds.DefaultValue = true;
        Volume = DataAsset.Create<FloatVariable>("Float_GlobalAudioVolumeMultiplier");
        Volume.DefaultValue = 1;
        Variable.Initialize([Sounds, Volume, .. OtherVariables()]);
        RunFrames(1);
        Heard.Clear();
    }

    protected BoolVariable Sounds { get; }

    protected FloatVariable Volume { get; }

    /// <summary>The left channel's samples since the last check.</summary>
    protected List<float> Heard { get; } = [];

    protected virtual IEnumerable<Variable> OtherVariables() => [];

    /// <summary>A clip that holds one value, so that each can be told from the sum of what is heard.</summary>
    protected static AudioClip Clip(float value, double seconds = 0.05)
    {
        var samples = new short[(int)(seconds * Frequency)];
        Array.Fill(samples, (short)(value * 32768));
        return new AudioClip("clip", samples, 1, Frequency);
    }

    /// <summary>A sound that doesn't vary unless the attributes say so.</summary>
    protected SfxAsset Sfx(string attributes, params AudioClip[] clips)
    {
        string name = "sfx" + Directory.GetFiles(Folder, "sfx*").Length;
        File.WriteAllText(PathOf(name + ".xml"), $"""<SfxAsset volumeVariance="0" pitchVariance="0" {attributes}/>""");
        var asset = Assets.Load<SfxAsset>(name);
        if (clips.Length > 0) asset.Clips = [.. clips];
        return asset;
    }

    /// <summary>
    /// The mixer's output in the next frame, rounded to hundredths, since the summing order affects the last digits.
    /// </summary>
    protected float Hear()
    {
        Heard.Clear();
        RunFrames(1);
        return MathF.Round(Heard[^1], 2);
    }

    void Listen(ReadOnlySpan<float> block)
    {
        for (int i = 0; i < block.Length; i += 2) Heard.Add(block[i]);
    }
}
