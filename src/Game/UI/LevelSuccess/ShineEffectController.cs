using System.Numerics;
using Engine.Drawing;
using Engine.Loop;
using Engine.UI;

namespace Core.UI;

/// <summary>Drives the material that sweeps a band of light over a text, again and again.</summary>
public sealed class ShineEffectController : Component
{
    /// <summary>Seconds of the first pause that count as over, so that the first sweep comes soon.</summary>
    const float HeadStart = 1.2f;

    static readonly ShaderProperty s_trigger = new("_ShineTrigger"), s_activationTime = new("_ActivationTime"), s_now = new("_Now");
    static readonly ShaderProperty s_interval = new("_ShineInterval"), s_duration = new("_ShineDuration");
    static readonly ShaderProperty s_width = new("_ShineWidth"), s_margin = new("_ShineMargin"), s_strength = new("_ShineStrength");
    static readonly ShaderProperty s_direction = new("_ShineDirection"), s_start = new("_ShineStart"), s_end = new("_ShineEnd");

    [Authored] Material? m_textMaterial;
    [Authored] Text? m_targetText;
    [Authored] Vector2 m_direction = new(0.3f, -0.5f);

    /// <summary>The band's width, and how far outside it starts and ends, as shares of the sweep.</summary>
    [Authored] float m_width = 0.1f;

    [Authored] float m_margin = 0.1f;
    [Authored] float m_strength = 1;
    [Authored] float m_interval = 2;
    [Authored] float m_duration = 1.1f;
    [Authored] bool m_autoFitToText = true;
    [Authored] float m_manualStart;
    [Authored] float m_manualEnd = 1;

    /// <summary>Updates the material every frame, for animation clips that change the values.</summary>
    [Authored] bool m_liveUpdate = true;

    public override void OnEnable()
    {
        if (m_targetText == null) m_targetText = Get<Text>();
        if (m_textMaterial == null) return;
        ApplyParameters(m_textMaterial.Values);
        m_textMaterial.Values.Set(s_trigger, 1);
        m_textMaterial.Values.Set(s_activationTime, Time.SinceScene - HeadStart);
    }

    public override void OnUpdate()
    {
        if (m_textMaterial == null) return;
        m_textMaterial.Values.Set(s_now, Time.SinceScene);
        if (m_liveUpdate) ApplyParameters(m_textMaterial.Values);
        else if (m_autoFitToText) ApplyRange(m_textMaterial.Values);
    }

    public override void OnDisable()
    {
        if (m_textMaterial != null) m_textMaterial.Values.Set(s_trigger, 0);
    }

    void ApplyParameters(ShaderValues values)
    {
        values.Set(s_interval, m_interval);
        values.Set(s_duration, m_duration);
        values.Set(s_width, m_width);
        values.Set(s_margin, m_margin);
        values.Set(s_strength, m_strength);
        values.Set(s_direction, new Vector4(m_direction, 0, 0));
        ApplyRange(values);
    }

    void ApplyRange(ShaderValues values)
    {
        var (start, end) = (m_autoFitToText ? MeasureText() : null) ?? (m_manualStart, m_manualEnd);
        values.Set(s_start, start);
        values.Set(s_end, end);
    }

    /// <summary>
    /// Where the text begins and ends along the sweep, in the world; null if it has no extent in that direction.
    /// </summary>
    (float, float)? MeasureText()
    {
        if (m_targetText == null) return null;
        var direction = m_direction.LengthSquared() > 1e-6f ? Vector2.Normalize(m_direction) : Vector2.UnitX;
        var bounds = m_targetText.Bounds;
        float least = float.MaxValue, most = float.MinValue;
        for (int corner = 0; corner < 4; corner++)
        {
            var world = m_targetText.Owner.ToWorld(new Vector3(bounds.At(new Vector2(corner & 1, corner >> 1)), 0));
            float along = Vector2.Dot(direction, world.AsVector2());
            (least, most) = (MathF.Min(least, along), MathF.Max(most, along));
        }

        return most - least > 1e-4f ? (least, most) : null;
    }
}
