namespace DorvoBrumo.Ads;

/// <summary>The floor scripts that the options panel can choose between.</summary>
public enum MaxCpmVariant
{
    A,
    B,
    C,
    D,
    E,
    F,
}
