using System.Reflection;

namespace Core.Options;

/// <summary>Finds the rows that objects declare with <see cref="OptionAttribute"/>.</summary>
public static class OptionRows
{
    const BindingFlags AllMembers = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.Static;

    /// <summary>By category, and in their order within each.</summary>
    public static List<OptionRow> Of(IEnumerable<object> containers) =>
    [
        .. from container in containers
           from member in container.GetType().GetMembers(AllMembers)
           let option = member.GetCustomAttribute<OptionAttribute>()
           where option != null
           from declared in RowsOf(container, member, option)
           let row = declared.Category.Length > 0 ? declared : declared with { Category = option.Category }
           orderby row.Category, row.Sort, option.Line
           select row,
    ];

    static IEnumerable<OptionRow> RowsOf(object container, MemberInfo member, OptionAttribute option)
    {
        var row = new OptionRow(member.Name, option.Label ?? member.Name.Replace('_', ' '))
        {
            Sort = option.Sort,
            Min = option.Min,
            Max = option.Max,
            Step = option.Step,
        };
        if (member is PropertyInfo property)
        {
            Action<object?>? set = property.GetSetMethod() is { } setter ? value => Call(setter, value) : null;
            return [row with { Type = property.PropertyType, Getter = () => Call(property.GetMethod!), Setter = set }];
        }

        var method = (MethodInfo)member;
        return method.ReturnType == typeof(void)
            ? [row with { Press = () => Call(method) }]
            : (IEnumerable<OptionRow>)Call(method)!;

        object? Call(MethodInfo target, params object?[] arguments) =>
            target.Invoke(container, BindingFlags.DoNotWrapExceptions, null, arguments, null);
    }
}
