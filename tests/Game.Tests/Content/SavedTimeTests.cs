using System.Reflection;
using Core.LiveOps;
using Driver;

namespace Game.Tests.Content;

public sealed class SavedTimeTests
{
    /// <summary>Also what lies in the past, such as when a player was last here.</summary>
    [Fact]
    public void Every_time_in_a_saved_state_is_marked_as_one()
    {
        var saved = new HashSet<Type>();
        foreach (var type in GameTypes.All)
        {
            if (type.IsAssignableTo(typeof(RoundState))) Add(type);
            foreach (var field in type.GetFields(BindingFlags.Instance | BindingFlags.Static | BindingFlags.NonPublic))
            {
                if (field.FieldType.IsGenericType && field.FieldType.GetGenericTypeDefinition() == typeof(SavedState<>))
                    Add(field.FieldType.GenericTypeArguments[0]);
            }
        }

        Assert.InRange(saved.Count, 20, 200);
        var unmarked =
            from type in saved
            from member in type.GetMembers()
            where TypeOf(member) == typeof(long) && !member.Name.EndsWith("Amount", StringComparison.Ordinal)
                && !member.Name.EndsWith("Serial", StringComparison.Ordinal) && member.GetCustomAttribute<SavedTimeAttribute>() == null
            select $"{type.Name}.{member.Name} lacks [SavedTime], so a correction of the machine's clock would leave it behind.";
        Assert.True(!unmarked.Any(), "\n" + string.Join("\n", unmarked));

        void Add(Type? type)
        {
            if (type == null || !saved.Add(type)) return;
            foreach (var argument in type.GenericTypeArguments) Add(argument);
            if (!GameTypes.All.Contains(type)) saved.Remove(type);
            else foreach (var member in type.GetMembers()) Add(TypeOf(member));
        }

        static Type? TypeOf(MemberInfo member) => member switch
        {
            FieldInfo field => field.FieldType,
            PropertyInfo { CanWrite: true } property => property.PropertyType,
            _ => null,
        };
    }
}
