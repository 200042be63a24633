namespace Engine.Animation;

/// <summary>Implemented by components that act on what clips write into their fields.</summary>
public interface IAnimated
{
    /// <summary>Clips have just written some of the component's members.</summary>
    void OnAnimated();
}
