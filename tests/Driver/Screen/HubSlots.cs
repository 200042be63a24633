using System.Reflection;
using Core;
using Core.UI;

namespace Driver;

/// <summary>All screens of the hub, built or not.</summary>
static class HubSlots
{
    /// <summary>Those of an event are extensions, which the compiler makes static methods.</summary>
    static readonly MethodInfo[] s_getters =
    [
        .. GameTypes.All.SelectMany(static type => type.GetMethods(BindingFlags.Static | BindingFlags.Public))
            .Where(static method => method.GetParameters() is [var hub] && hub.ParameterType == typeof(UIController))
            .Concat(typeof(UIController).GetProperties().Select(static property => property.GetMethod!))
            .Where(static method => method.ReturnType.IsAssignableTo(typeof(ScreenSlot))),
    ];

    public static IEnumerable<ScreenSlot> Of(UIController hub) =>
        s_getters.Select(getter => (ScreenSlot)(getter.IsStatic ? getter.Invoke(null, [hub]) : getter.Invoke(hub, null))!);
}
