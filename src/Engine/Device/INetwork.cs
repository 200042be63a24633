namespace Engine.Device;

public interface INetwork
{
    /// <summary>Cheap enough to ask in every frame.</summary>
    Reachability Reachability { get; }
}
