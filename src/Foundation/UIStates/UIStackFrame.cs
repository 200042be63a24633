namespace Foundation.UIStates;

/// <summary>A state in its place on the stack.</summary>
public sealed record UIStackFrame(UIState State, PushMode PushMode);
