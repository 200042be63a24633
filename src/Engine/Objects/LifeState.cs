namespace Engine.Objects;

enum LifeState : byte
{
    Alive,

    /// <summary>Reads as missing; the last callbacks are still to come and may use the object.</summary>
    PendingDestroy,

    Dead,
}
