using System.Text.RegularExpressions;

namespace Streetlore.Tests.A { public sealed class Twin : Behaviour; }
namespace Streetlore.Tests.B { public sealed class Twin : Behaviour; }

namespace Streetlore.Tests
{
    /// <summary>Templates that a test writes as it goes.</summary>
    public sealed class TestContent : IDisposable
    {
        readonly string _folder = Directory.CreateTempSubdirectory().FullName;

        public TestContent() => _ = new Content(_folder);

        /// <summary>They can use each other as T0, T1 and so on, in the order in which they stand. Gives the last one.</summary>
        public Template Write(params string[] templates)
        {
            for (var i = 0; i < templates.Length; i++) File.WriteAllText($"{_folder}/T{i}.xml", templates[i]);
            return new Content(_folder)[$"T{templates.Length - 1}"];
        }

        /// <summary>What is wrong in a template, each mistake on a line with its place.</summary>
        public string Check(string template)
        {
            Write(template);
            return Regex.Replace(string.Join("\n", Content.Current.Check()), @"[\w/.]+T0\.xml", "");
        }

        public void Dispose() => Directory.Delete(_folder, recursive: true);
    }

    /// <summary>Writes down when its hooks come.</summary>
    public sealed class Diary : Behaviour
    {
        public static string Text = "";
        public string @as = "";

        void Note(string hook) => Text += $"{@as}.{hook} ";

        protected override void Created() => Note("Created");
        protected override void Enabled() => Note("Enabled");
        protected override void FirstFrame() => Note("FirstFrame");
        protected override void Frame() => Note("Frame");
        protected override void Disabled() => Note("Disabled");
        protected override void Destroyed() => Note("Destroyed");
    }

    /// <summary>A row with a label, as lists have many.</summary>
    public sealed class Ticket : Behaviour
    {
        public static string Pressed = "";
        public Text label = null!;
        public SceneObject? next;

        public void OnPress() => Pressed += label.text;
    }
}
