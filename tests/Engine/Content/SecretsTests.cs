/*
 * Damages the file that Secrets has written, starts the engine again and expects both values back.
 * The static data folder is restored in the finally block, since other tests share it.
 */
namespace Vandor.Engine.Tests;

public class SecretsTests : EngineTest
{
    /// <summary>If a guest's account number were lost, he would lose all his heroes. So the file has a copy.</summary>
    [Theory]
    [InlineData(0, false)]
    [InlineData(1, false)]
    [InlineData(2, false)]
    [InlineData(2, true)]
    public void SecretsAreRestoredFromTheOtherFile(int linesLeft, bool hasWrongByte)
    {
        var before = Device.DataFolder;
        var folder = Directory.CreateTempSubdirectory("vandor-secrets").FullName;
        try
        {
            Device.DataFolder = folder;
            Secrets.Set("account", "abc");
            Secrets.Set("token", "xyz");
            var path = Path.Combine(folder, "secrets.txt");
            // With 0 lines the file is empty, with 1 it is cut short, and with 2 it is complete,
            // so that the last case differs only in a changed letter of the token.
            var left = string.Concat(File.ReadAllLines(path).Take(linesLeft).Select(static line => line + "\n"));
            File.WriteAllText(path, hasWrongByte ? left.Replace("xyz", "xyy") : left);
            Runtime.Start(Platform, stepped: true);
            Assert.Equal(("abc", "xyz"), (Secrets.Get("account"), Secrets.Get("token")));
        }
        finally
        {
            Device.DataFolder = before;
            Directory.Delete(folder, recursive: true);
        }
    }
}
