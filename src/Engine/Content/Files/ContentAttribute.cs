namespace Engine.Content;

readonly record struct ContentAttribute(string Name, string Value, int Line);
