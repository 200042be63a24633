namespace Engine.Loop;

/// <summary>Something that ends in a later frame; routines can wait for it.</summary>
public interface IOperation
{
    bool IsDone { get; }
}
