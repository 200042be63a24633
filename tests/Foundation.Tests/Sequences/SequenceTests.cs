/*
 * Checks how a Sequence passes offers and reward collection on to its children. The nested Flow
 * class is a minimal child that hands on the values it is given and notes its name when its
 * rewards are collected.
 */
using Engine.Content;
using Engine.Loop;
using Engine.Objects;
using Foundation.Sequences;

namespace Foundation.Tests.Sequences;

public sealed class SequenceTests : StorageTest
{
    [Fact]
    public void A_tree_offers_its_flows_in_order_with_what_they_inherit()
    {
        File.WriteAllText(PathOf("root.xml"), "<Sequence priority='5' conditions='64'/>");
        App.ContentFolder = Folder;
        ContentModule.Connect();
        var root = Assets.Load<Sequence>("root");
        root.AddChildRuntime(new Flow("a"));
        root.AddChildRuntime(new Flow("b", 1));
        root.AddChildRuntime(new Flow("c", ISequence.UnsetPriority, 8));

        var offers = new List<string>();
        // The 3 and 4 reach only the root's own offer. Children inherit from the values in
        // root.xml: "a" has neither of its own and gets 5 and 64, "b" keeps its priority 1, "c"
        // its conditions 8.
        root.Enqueue((s, priority, conditions) => offers.Add($"{s.Name} {priority} {conditions}"), 3, 4);
        Assert.Equal(["root 3 4", "a 5 64", "b 1 64", "c 5 8"], offers);
    }

    [Fact]
    public void One_flow_that_fails_keeps_no_reward_of_the_others_back()
    {
        var collected = new List<string>();
        var root = DataAsset.Create<Sequence>();
        // The broken flow stands in the middle, so that "b" proves the collection went on after
        // the exception.
        foreach (string name in new[] { "a", "broken", "b" }) root.AddChildRuntime(new Flow(name) { Collected = collected });
        root.CollectAllSequenceRewards();
        Assert.Equal(["a", "b"], collected);
        Assert.Equal(["Sequence: Failed to collect all sequence rewards: broken <- no"], TakeProblems());
    }

    sealed class Flow(string name, float priority = ISequence.UnsetPriority, int conditions = ISequence.UnsetConditions)
        : IBlockSequence
    {
        public List<string>? Collected { get; init; }

        string ISequence.Name => name;

        public Promise ExecuteSequenceAsync() => Promise.Resolved();

        public bool CanExecuteSequence() => true;

        public float GetPriority() => priority;

        public int GetConditions() => conditions;

        /// <summary>
        /// Passes the values on unchanged, so the offers show what the parent worked out.
        /// </summary>
        public void Enqueue(Action<IBlockSequence, float, int> enqueueFunc, float priority, int conditions) =>
            enqueueFunc(this, priority, conditions);

        public bool WillExecuteBlockAction() => true;

        public void CollectAllSequenceRewards()
        {
            if (name == "broken") throw new InvalidOperationException("no");
            Collected!.Add(name);
        }
    }
}
