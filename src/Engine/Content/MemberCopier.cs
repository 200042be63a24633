using System.Collections.Concurrent;
using System.Reflection;
using System.Reflection.Emit;

namespace Engine.Content;

/// <summary>
/// Copies all authored members of an object to another of the same class. Toys and rows are cloned by the dozen during play, so a
/// copy method is generated for each class at its first use: ten times as fast as reflection.
/// </summary>
sealed class MemberCopier
{
    static readonly ConcurrentDictionary<Type, MemberCopier> s_copiers = new();
    static readonly MethodInfo s_copyValue = typeof(CloneMap).GetMethod(nameof(CloneMap.CopyValue))!;

    readonly Action<object, object, CloneMap> m_copy;

    MemberCopier(Type type)
    {
        Type[] parameters = [typeof(object), typeof(object), typeof(CloneMap)];
        var method = new DynamicMethod("Copy" + type.Name, null, parameters, typeof(MemberCopier), skipVisibility: true);
        var il = method.GetILGenerator();
        foreach (var member in AuthoredType.Of(type).Members)
        {
            if (!member.IsShorthand) WriteMember(il, type, member);
        }

        il.Emit(OpCodes.Ret);
        m_copy = method.CreateDelegate<Action<object, object, CloneMap>>();
    }

    public static MemberCopier Of(Type type) => s_copiers.GetOrAdd(type, static t => new MemberCopier(t));

    public void Copy(object from, object to, CloneMap map) => m_copy(from, to, map);

    /// <summary>Writes <c>to.member = map.CopyValue(from.member)</c>, without the call where a value can be shared.</summary>
    static void WriteMember(ILGenerator il, Type type, AuthoredMember member)
    {
        bool isShared = CopyRules.For(member.Type) == null;
        var call = type.IsValueType ? OpCodes.Call : OpCodes.Callvirt;
        PushObject(il, type, OpCodes.Ldarg_1);
        if (!isShared) il.Emit(OpCodes.Ldarg_2);
        PushObject(il, type, OpCodes.Ldarg_0);
        if (member.Field != null) il.Emit(OpCodes.Ldfld, member.Field);
        else il.Emit(call, member.Property!.GetMethod!);
        if (!isShared) il.Emit(OpCodes.Call, s_copyValue.MakeGenericMethod(member.Type));
        if (member.Field != null) il.Emit(OpCodes.Stfld, member.Field);
        else il.Emit(call, member.Property!.SetMethod!);
    }

    static void PushObject(ILGenerator il, Type type, OpCode argument)
    {
        il.Emit(argument);
        il.Emit(type.IsValueType ? OpCodes.Unbox : OpCodes.Castclass, type);
    }
}
