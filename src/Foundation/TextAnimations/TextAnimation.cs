using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Engine.UI;
using Foundation.Timing;

namespace Foundation.TextAnimations;

/// <summary>Animates the letters of texts in, one after the other.</summary>
public sealed class TextAnimation : Component
{
    const float SmallestScale = 0.001f;

    readonly TextArc m_arc = new();
    bool m_isPlaying;

    /// <summary>The texts move together; the first one says how long it takes.</summary>
    [Authored] public List<Text> Texts { get; } = [];

    [Authored] public TextAnimationPreset? Preset { get; set; }

    /// <summary>0 leaves the text as it is, 1 follows the preset, more exaggerates it.</summary>
    [Authored] public float Weight { get; set; } = 1;

    [Authored] public bool PlayOnEnable { get; set; } = true;

    /// <summary>Shows the animation's first moment from the start, even if it plays later.</summary>
    [Authored] public bool UpdateOnEnable { get; set; } = true;

    /// <summary>Plays when an animation group above plays in.</summary>
    [Authored] public bool PlayWithAnimationGroup { get; set; }

    /// <summary>Seconds before the first letter.</summary>
    [Authored] public float Delay { get; set; }

    [Authored] public bool IsLooping { get; set; }

    /// <summary>Seconds of rest between two rounds.</summary>
    [Authored] public float LoopCycleDelay { get; set; }

    [Authored] public AuthoredEvent OnPlayed { get; } = new();

    [Authored] public AuthoredEvent OnCompleted { get; } = new();

    /// <summary>Seconds since the first letter began; below 0 during the delay.</summary>
    public float Time { get; set; }

    public float Timescale { get; set; } = 1;

    public override void OnEnable()
    {
        Time = 0;
        if (PlayOnEnable) Play();
        if (UpdateOnEnable) UpdateTexts();
        Text.Rebuilt += OnTextRebuilt;
    }

    public override void OnDisable()
    {
        if (m_isPlaying) Stop();
        Text.Rebuilt -= OnTextRebuilt;
    }

    /// <param name="restart">Otherwise it goes on where it was.</param>
    public void Play(bool restart = true)
    {
        m_isPlaying = true;
        if (restart) Time = -Delay;
        OnPlayed.Invoke();
    }

    public void Stop(bool reset = true)
    {
        m_isPlaying = false;
        if (reset) Time = -Delay;
    }

    public override void OnLateUpdate()
    {
        if (!m_isPlaying || Preset == null || Texts.Count == 0 || Texts[0] == null || IsEmpty(Texts[0])) return;
        Time += TimeUtility.ClampedDeltaTime * Timescale;
        int letters = UpdateTexts();
        float duration = Preset.CharDuration + Preset.DelayPerChar * Math.Max(letters - 1, 0);
        if (Time <= duration) return;
        if (IsLooping)
        {
            Time -= duration + MathF.Max(LoopCycleDelay, 0);
            return;
        }

        m_isPlaying = false;
        Time = duration;
        OnCompleted.Invoke();
    }

    [Callable]
    void OnAnimationGroupInStart()
    {
        if (PlayWithAnimationGroup) Play();
    }

    /// <summary>The animation waits for a text that is filled in later.</summary>
    static bool IsEmpty(Text text)
    {
        foreach (ref readonly var character in text.Characters)
        {
            if (character.IsVisible) return false;
        }

        return true;
    }

    /// <summary>The text was changed, which has reset its letters.</summary>
    void OnTextRebuilt(Text text)
    {
        if (m_isPlaying && Preset != null && Texts.Contains(text)) Update(text, Preset);
    }

    /// <summary>Returns how many letters the first text shows.</summary>
    int UpdateTexts()
    {
        int letters = 0;
        for (int i = 0; i < Texts.Count && Preset != null; i++)
        {
            int shown = Texts[i] != null ? Update(Texts[i], Preset) : 0;
            if (i == 0) letters = shown;
        }

        return letters;
    }

    int Update(Text text, TextAnimationPreset preset)
    {
        var characters = text.Characters; // a changed text is laid out here, and poses itself in OnTextRebuilt
        text.ResetVertices();
        if (!m_arc.TryFit(characters, preset)) return 0;
        int count = 0;
        foreach (ref var character in characters)
        {
            if (!character.IsVisible) continue;
            float progress = Math.Clamp((Time - preset.DelayPerChar * count) / preset.CharDuration, 0, 1);
            Pose(ref character, progress, preset);
            count++;
        }

        text.ApplyVertices();
        return count;
    }

    void Pose(ref TextCharacter character, float progress, TextAnimationPreset preset)
    {
        float place = m_arc.PlaceOf(character, out float shift);
        float angle = preset.RotationCurve.Evaluate(progress) + preset.RotationOverText.Evaluate(place);
        float lift = preset.PositionYCurve.Evaluate(progress), arcLift = preset.PositionYOverText.Evaluate(place);
        if (preset.RotateAlongArc) angle += m_arc.SlopeAt(place);
        else (lift, arcLift) = (lift + arcLift, 0);

        float scale = MathF.Max(preset.ScaleCurve.Evaluate(progress), SmallestScale)
            * MathF.Max(preset.ScaleOverText.Evaluate(place), SmallestScale);
        scale = MathF.Max(scale, SmallestScale);
        var center = character.Area.Center;
        var pose = Matrix3x2.CreateTranslation(-center)
            * Matrix3x2.CreateScale(float.Lerp(1, scale, Weight))
            * Matrix3x2.CreateTranslation(0, lift * Weight)
            * Matrix3x2.CreateRotation(angle * Weight * Angles.ToRadians)
            * Matrix3x2.CreateTranslation(center + new Vector2(shift, arcLift) * Weight);
        var tint = preset.ColorGradient.Evaluate(progress) * preset.ColorOverText.Evaluate(place);
        tint = Color.Lerp(Color.White, tint, Weight);
        for (int i = 0; i < 4; i++)
        {
            character.Vertices[i] = new Vector3(Vector2.Transform(character.Vertices[i].AsVector2(), pose), 0);
            character.Colors[i] = (Color.FromRgba32(character.Colors[i]) * tint).ToRgba32();
        }
    }
}
