namespace Streetlore.Tests.A { public sealed class Twin : Behaviour; }
namespace Streetlore.Tests.B { public sealed class Twin : Behaviour; }

namespace Streetlore.Tests
{
    /// <summary>Templates that a test writes as it goes.</summary>
    sealed class TestContent : IDisposable
    {
        readonly string _folder = Directory.CreateTempSubdirectory().FullName;

        public TestContent() => _ = new Content(_folder);

        /// <summary>They can use each other as T0, T1 and so on, in the order in which they stand. Gives the last one.</summary>
        public Template Write(params string[] templates)
        {
            for (var i = 0; i < templates.Length; i++) File.WriteAllText($"{_folder}/T{i}.xml", templates[i]);
            return new Content(_folder)[$"T{templates.Length - 1}"];
        }

        public void Dispose() => Directory.Delete(_folder, recursive: true);
    }
}
