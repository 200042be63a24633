/*
 * Collects the subjects of a built level into a set: toys are mapped one by one through SubjectOf,
 * then tables, certain components and the multi-stage flag add theirs. Inactive objects count too.
 */
using Core.Gameplay;

namespace Core.UI;

/// <summary>Finds what a built level holds that could be introduced.</summary>
public static class TutorialSubjects
{
    public static HashSet<TutorialSubject> PresentIn(Level level)
    {
        var present = level.Owner.GetAllBelow<Obstacle>(includeInactive: true).Select(SubjectOf).ToHashSet();
        foreach (var table in level.Owner.GetAllBelow<Table>(includeInactive: true))
        {
            if (table.IsRotating) present.Add(TutorialSubject.TableRotating);
            if (table.MovesHorizontally) present.Add(TutorialSubject.TableMovingHorizontal);
            if (table.MovesVertically) present.Add(TutorialSubject.TableMovingVertical);
        }

        if (Holds<Blocker>(level.Owner)) present.Add(TutorialSubject.Propeller);
        if (Holds<Hammer>(level.Owner)) present.Add(TutorialSubject.Hammer);
        if (Holds<TwoEndRope>(level.Owner)) present.Add(TutorialSubject.Rope);
        if (Holds<WreckingBall>(level.Owner)) present.Add(TutorialSubject.WreckingBall);
        if (level.IsMultiStage) present.Add(TutorialSubject.MultiStage);
        // SubjectOf answers None for a toy type that has no subject of the same name, so None is
        // taken out once here.
        present.Remove(TutorialSubject.None);
        return present;
    }

    /// <summary>
    /// The special cases must come before the match by name: a Wood toy with a beveled box collider
    /// is a WoodenBox, while without one its type's name parses to Wood.
    /// </summary>
    static TutorialSubject SubjectOf(Obstacle toy) => toy.Type switch
    {
        ObstacleType.Wood when Holds<BeveledBoxCollider>(toy.Owner) => TutorialSubject.WoodenBox,
        ObstacleType.Box when toy.Owner.Name.StartsWith("PiggyBox", StringComparison.Ordinal) => TutorialSubject.PiggyBox,
        _ => Enum.TryParse(toy.Type.ToString(), out TutorialSubject subject) ? subject : TutorialSubject.None,
    };

    static bool Holds<T>(SceneObject root) where T : Component => root.GetBelow<T>(includeInactive: true) != null;
}
