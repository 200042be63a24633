namespace Foundation;

/// <summary>A token as an asset: all references to the same asset resolve to the same object of <see cref="DI"/>.</summary>
public sealed class DependencyResolutionTokenSO : DataAsset
{
    DependencyResolutionToken m_token;

    public DependencyResolutionToken Value => m_token.IsValid ? m_token : m_token = DI.GenerateToken();
}
