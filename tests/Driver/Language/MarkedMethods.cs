using System.Reflection;

namespace Driver;

/// <summary>Finds the driver's static methods by their attribute, so that commands and topics are listed nowhere.</summary>
static class MarkedMethods
{
    public static IEnumerable<(MethodInfo Method, T Attribute)> Find<T>() where T : Attribute =>
        from type in typeof(MarkedMethods).Assembly.GetTypes()
        from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic)
        from attribute in method.GetCustomAttributes<T>()
        select (method, attribute);
}
