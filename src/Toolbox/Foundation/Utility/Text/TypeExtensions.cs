namespace Foundation;

public static class TypeExtensions
{
    /// <summary>Namespace and name, without the number of type arguments behind generic ones.</summary>
    public static string GetFullNameWithoutGenericArity(this Type type) => (type.FullName ?? type.Name).Split('`')[0];
}
