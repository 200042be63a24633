using Engine.Content;
using Engine.Dynamics;
using Engine.Objects;

namespace Engine.Tests.Content;

public sealed class ProjectTests : ContentTest
{
    [Fact]
    public void The_project_names_layers_and_says_which_pass_through_each_other()
    {
        Write("project.xml", """
            <ProjectSettings>
              <Layers><Layer name="Ghost" ignores="Wall, Ghost"/><Layer name="Wall"/></Layers>
            </ProjectSettings>
            """);
        ContentModule.Connect();
        int ghost = Layers.Find("Ghost"), wall = Layers.Find("Wall");
        Assert.Equal((false, false, true), (Touch(ghost, wall), Touch(ghost, ghost), Touch(wall, wall)));

        static bool Touch(int a, int b) => Physics.LayersTouch(a, b);
    }
}
