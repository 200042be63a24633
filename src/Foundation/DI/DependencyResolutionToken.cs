namespace Foundation;

/// <summary>Stands for one object of <see cref="DI"/>. The default value stands for none.</summary>
public readonly record struct DependencyResolutionToken(bool IsValid, int Guid)
{
    public bool Equals(DependencyResolutionToken other) => Guid == other.Guid;

    public override int GetHashCode() => Guid;
}
