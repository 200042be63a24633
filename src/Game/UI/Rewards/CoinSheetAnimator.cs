using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;
using Engine.UI;

namespace Core.UI;

/// <summary>Spins a coin whose sprite is a row of frames. Each coin has its own material, and so its own phase.</summary>
public sealed class CoinSheetAnimator : Component
{
    static readonly ShaderProperty s_progress = new("_Progress");
    static readonly ShaderProperty s_sheet = new("_Sheet");

    /// <summary>Loops through the sheet per second.</summary>
    [Authored] float m_speed = 5;

    Material? m_material;
    float m_progress;

    public override void OnCreate()
    {
        var image = Get<Image>();
        if (image == null || image.Material == null || image.Sprite == null) return;
        image.Material = m_material = new Material(image.Material);
        m_material.Values.Set(s_sheet, image.Sprite.TextureCoordinates);
    }

    public override void OnEnable() => Show(Rng.Shared.Value);

    public override void OnUpdate() => Show((m_progress + Time.Delta * m_speed) % 1);

    public override void OnDestroy()
    {
        if (m_material != null) m_material.Destroy();
    }

    void Show(float progress)
    {
        m_progress = progress;
        if (m_material != null) m_material.Values.Set(s_progress, progress);
    }
}
