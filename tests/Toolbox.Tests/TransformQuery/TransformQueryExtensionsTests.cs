namespace Toolbox.Tests.TransformQuery;

public sealed class TransformQueryExtensionsTests : RuntimeTest
{
    [Fact]
    public void Objects_with_children_are_registered_once_with_all_below_them()
    {
        var root = new SceneObject("Root");
        var box = new SceneObject("Box", root);
        var lid = new SceneObject("Lid", box);
        var ball = new SceneObject("Ball", root);
        global::Foundation.TransformQuery.Register(root);
        var known = global::Foundation.TransformQuery.Instance.Transforms;
        Assert.Equal([(box, [lid]), (root, [box, ball])], known.Select(pair => (pair.Key, pair.Value)));

        global::Foundation.TransformQuery.LogDebug = true;
        global::Foundation.TransformQuery.Unregister(root);
        global::Foundation.TransformQuery.Register(root);
        global::Foundation.TransformQuery.Unregister(ball);
        Assert.Equal(2, known.Count);
        Assert.Equal(["Transform Box is already registered", "Transform Ball is not registered"], TakeProblems());
    }

    [Fact]
    public void A_child_is_found_by_path_by_name_near_first_and_by_what_it_carries()
    {
        var root = new SceneObject("Root");
        var box = new SceneObject("Box", root);
        var deep = new SceneObject("Title", box);
        var near = new SceneObject("Title", root);
        var pool = new SceneObject("Pool", box).Add<PrefabPool>();

        Assert.Same(near, root.QueryChild("Title"));
        Assert.Same(deep, root.QueryChild("Box/Title"));
        Assert.Same(pool, root.QueryChild<PrefabPool>("Pool"));
        Assert.Same(deep, box.QueryChild<SceneObject>("Title"));
        Assert.Null(root.QueryChild<PrefabPool>("Title"));
        Assert.Null(root.QueryChild<PrefabPool>("Lid", logError: true));
        Assert.Equal("Could not find child with name Lid on Root", Assert.Single(TakeProblems()));
    }
}
