using Engine.Objects;

namespace Engine.UI.Events;

/// <summary>
/// Lets touches in to a canvas, or any other part of an interface, while it is enabled, and keeps them out while it isn't.
/// The nearest gate above a graphic counts; without any the way is open.
/// </summary>
public sealed class TouchGate : Component;
