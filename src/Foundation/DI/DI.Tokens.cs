/*
 * Keeps objects under generated tokens instead of types, so several objects of one type can be
 * held side by side in a single static map.
 */
namespace Foundation;

public static partial class DI
{
    static readonly Dictionary<DependencyResolutionToken, object?> s_tokenMap = [];
    static int s_availableTokenGuid;

    public static DependencyResolutionToken GenerateToken() => new(true, s_availableTokenGuid++);

    public static void Bind(DependencyResolutionToken token, object? item) => s_tokenMap[token] = item;

    public static bool CanResolve(DependencyResolutionToken token) => s_tokenMap.ContainsKey(token);

    public static bool TryResolve(DependencyResolutionToken token, out object? item) => s_tokenMap.TryGetValue(token, out item);

    public static bool TryResolve<T>(DependencyResolutionToken token, out T? item)
    {
        // A bound null or an item of another type gives false here, although CanResolve says true
        // for the same token.
        item = s_tokenMap.TryGetValue(token, out object? found) && found is T wanted ? wanted : default;
        return found is T;
    }
}
