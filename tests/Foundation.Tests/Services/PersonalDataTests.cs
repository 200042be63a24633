using Engine.Loop;

namespace Foundation.Tests.Services;

public sealed class PersonalDataTests : StorageTest
{
    [Theory]
    [InlineData("Can't read '{data}/saves/a.json'.", "Can't read '<data>/saves/a.json'.")]
    [InlineData("at Run() in {game}/src/Loop.cs:line 3", "at Run() in <game>/src/Loop.cs:line 3")]
    [InlineData("at /media/{user}/stick, C:\\Users\\{user}\\game", "at /media/<player>/stick, C:\\Users\\<player>\\game")]
    [InlineData("in /home/{user}", "in /home/<player>")]
    [InlineData("Access to '/home/{user}' is denied.", "Access to '/home/<player>' is denied.")]
    [InlineData("/{user}s/{user}.json", "/{user}s/{user}.json")]
    [InlineData("write to anna.s+game@mail.example.com.", "write to <mail>.")]
    [InlineData("Authorization: Bearer 0123456789abcdef==", "Authorization: Bearer <token>")]
    [InlineData("""{"refresh_token":"0123456789abcdef","level":3}""", """{"refresh_token":"<token>","level":3}""")]
    [InlineData("got eyJhbGciOi.eyJzdWIiOi.c2lnbmF0", "got <token>")]
    [InlineData("id_token=True, 3 of 5 toys @ table 2", "id_token=True, 3 of 5 toys @ table 2")]
    public void A_report_tells_nothing_of_the_person_who_plays(string line, string expected)
    {
        (App.DataFolder, App.ContentFolder) = (PathOf("data"), PathOf("game/content"));
        line = line.Replace("{data}", App.DataFolder).Replace("{game}", PathOf("game")).Replace("{user}", System.Environment.UserName);
        Assert.Equal(expected.Replace("{user}", System.Environment.UserName), PersonalData.RemoveFrom(line));
    }
}
