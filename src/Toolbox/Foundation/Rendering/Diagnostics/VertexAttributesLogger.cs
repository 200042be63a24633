using Engine.Drawing;

namespace Foundation.Rendering;

/// <summary>Logs the vertex attributes that shaders get for the object, as an aid in writing one.</summary>
public abstract class VertexAttributesLogger : Component
{
    /// <summary>Empty if there is nothing to draw.</summary>
    protected abstract ReadOnlySpan<VertexAttribute> Layout { get; }

    [Callable]
    public void Log()
    {
        if (Layout.IsEmpty)
        {
            Foundation.Log.Error("Mesh not found", this);
            return;
        }

        Foundation.Log.Message("Vertex Attributes:", this);
        foreach (var attribute in Layout) Foundation.Log.Message(attribute.ToString(), this);
    }
}
