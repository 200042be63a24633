using Engine.Objects;

namespace Foundation;

/// <summary>Points to an engine object for the length of a run.</summary>
public sealed class ObjectVariable : Variable<EngineObject>;
