using Engine.UI;

namespace Core.LiveOps.Journey;

/// <summary>Marks the row above the top rung, which promises more.</summary>
public sealed class JourneyComingSoonCap : Component
{
    [Authored] public Text? Text { get; private set; }
}
