using Engine.UI;

namespace Core.UI;

/// <summary>Keeps stacked labels, such as the face and the shadow of one caption, showing the same text.</summary>
public sealed class MultiLayerText : Component
{
    /// <summary>Defaults to all labels on and below the object.</summary>
    [Authored] List<Text> m_layers = [];

    public string Text
    {
        get => Layers is [var first, ..] && first != null ? first.Value : "";
        set => SetText(value);
    }

    List<Text> Layers
    {
        get
        {
            if (m_layers.Count == 0) Owner.GetAllBelow(m_layers, includeInactive: true);
            return m_layers;
        }
    }

    public void SetText(string value)
    {
        foreach (var layer in Layers)
        {
            if (layer != null) layer.Value = value;
        }
    }
}
