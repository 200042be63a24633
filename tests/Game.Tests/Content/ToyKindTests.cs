using Core.Gameplay;
using Core.Texts;
using Engine.Content;

namespace Game.Tests.Content;

public sealed class ToyKindTests : GameTest
{
    static IEnumerable<Obstacle> Toys => Assets.Load<EntityDatabase>("EntityDatabase").All.OfType<Obstacle>();

    [Fact]
    public void Every_toy_is_of_a_kind_and_every_type_has_one()
    {
        Assert.Empty(Enum.GetNames<ObstacleType>()[1..].Except(ToyKind.All.Select(static kind => kind.Name)));
        Assert.All(Toys, static toy => Assert.True(toy.Kind != null, toy.Owner.Name));
    }

    [Fact]
    public void No_kind_lacks_its_name_icon_introduction_or_templates()
    {
        var lacks = ToyKind.All.SelectMany(static kind => WhatIsMissing(kind).Select(what => $"{kind.Name} lacks its {what}"));
        string all = string.Join('\n', lacks);
        Assert.True(all.Length == 0, all);
    }

    static IEnumerable<string> WhatIsMissing(ToyKind kind)
    {
        var introduction = kind.Introduction;
        if (!Loc.KeyExists(kind.NameKey)) yield return "name";
        if (kind.Icon == null) yield return "icon";
        if (introduction.Level < 1 || introduction.Icon is not { IsValid: true }) yield return "introduction";
        if (!Loc.KeyExists(introduction.TitleKey) || !Loc.KeyExists(introduction.BodyKey)) yield return "text of the introduction";

        string[] templates = [.. Toys.Where(toy => toy.Kind == kind).Select(static toy => toy.Owner.Name)];
        if (templates.Length == 0) yield return "template";
        if (kind.Letters.Count == 0 && !templates.Contains(kind.Name)) yield return "letter";
        foreach (var (letter, toy) in kind.Letters)
        {
            bool isTaken = ToyKind.All.Any(other => other != kind && other.Letters.ContainsKey(letter));
            if (isTaken) yield return $"own letter instead of {letter}";
            string?[] families = [toy.Single, toy.Long, toy.Large];
            foreach (string family in families.OfType<string>().Where(family => !templates.Any(name => name.StartsWith(family + "_"))))
                yield return $"template {family} for the letter {letter}";
        }
    }
}
