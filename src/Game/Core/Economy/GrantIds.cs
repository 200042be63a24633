namespace Core.Economy;

/// <summary>Builds grant ids. A grant is paid once per id, however often it is requested.</summary>
public static class GrantIds
{
    public static string New() => Guid.NewGuid().ToString("N");
}
