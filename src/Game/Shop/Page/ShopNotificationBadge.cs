using Engine.Loop;

namespace Core.Shop;

/// <summary>The dot on the shop's tab, shown while any of the registered conditions holds.</summary>
public sealed class ShopNotificationBadge : Component
{
    static readonly Dictionary<string, Func<bool>> s_conditions = [];

    [Authored] SceneObject m_badge = null!;

    double m_nextRefresh;

    /// <param name="condition">Polled once a second; null removes the key.</param>
    public static void Register(string? key, Func<bool>? condition)
    {
        if (string.IsNullOrEmpty(key)) return;
        if (condition == null) s_conditions.Remove(key);
        else s_conditions[key] = condition;
    }

    public override void OnEnable() => Refresh();

    public override void OnUpdate()
    {
        if (Time.UnscaledNow >= m_nextRefresh) Refresh();
    }

    void Refresh()
    {
        m_nextRefresh = Time.UnscaledNow + 1;
        bool isShown = false;
        foreach (var condition in s_conditions.Values) isShown |= condition();
        m_badge.SetActive(isShown);
    }
}
