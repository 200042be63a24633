using Engine.Objects;

namespace Engine.UI.Events;

/// <summary>
/// Lets the graphics below it receive touches while it is enabled, and blocks them while it is disabled. The nearest gate above a
/// graphic decides; without one, touches are received.
/// </summary>
public sealed class TouchGate : Component;
