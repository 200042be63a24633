namespace Core.Economy;

/// <summary>Tells grants apart, so that each is paid once however often it is asked for.</summary>
public static class GrantIds
{
    public static string New() => Guid.NewGuid().ToString("N");
}
