namespace Toolbox.Tests.Actions;

public sealed class ActionAssetTests : RuntimeTest
{
    readonly ActionAsset m_action = DataAsset.Create<ActionAsset>("Open");
    readonly List<object> m_calls = [];

    [Fact]
    public void An_action_reaches_its_listeners_and_behaviours_by_name_as_long_as_they_live()
    {
        var service = DataAsset.Create<ActionAssetService>();
        service.ActionAssets.Add(m_action);
        service.PrepareSingletonInstance();
        service.OnCreate();
        m_action.Behaviours = [new Note(m_calls), new Note(m_calls) { Enabled = false }];
        var template = SceneObject.CreateTemplate("Door").Add<ActionResponse>();
        template.ActionAsset = DataAsset.Create<ActionAsset>("Open"); // another copy of the same action
        var response = template.Clone();
        response.Response.Add(m_calls.Add);

        ActionAsset.TriggerAction("Open", 5);
        m_action.Execute();
        response.Owner.DestroyNow();
        m_action.Execute();
        Assert.Equal([5, "note", m_action, "note", "note"], m_calls);
        Assert.Throws<KeyNotFoundException>(() => ActionAsset.TriggerAction("Close"));
    }

    sealed class Note(List<object> calls) : ActionBehaviour
    {
        public override void Execute() => calls.Add("note");
    }
}
