namespace Core.Gameplay;

/// <summary>How the ends of a tube are closed.</summary>
public enum TubeCapMode
{
    None,
    Flat,
    Round,
}
