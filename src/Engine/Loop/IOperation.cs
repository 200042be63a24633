namespace Engine.Loop;

/// <summary>An asynchronous operation that completes in a later frame; routines can wait for it.</summary>
public interface IOperation
{
    bool IsDone { get; }
}
