namespace Foundation;

/// <summary>Identifies one object of <see cref="DI"/>. The default value identifies none.</summary>
public readonly record struct DependencyResolutionToken(bool IsValid, int Guid)
{
    public bool Equals(DependencyResolutionToken other) => Guid == other.Guid;

    public override int GetHashCode() => Guid;
}
