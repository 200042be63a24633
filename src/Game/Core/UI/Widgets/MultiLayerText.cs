using Engine.UI;

namespace Core.UI;

/// <summary>Keeps stacked labels, such as the face and the shadow of one caption, saying the same.</summary>
public sealed class MultiLayerText : Component
{
    /// <summary>All on and below the object if none are named.</summary>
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
