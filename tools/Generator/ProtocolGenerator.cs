/*
 * Returns 0 as the protocol command's exit code, using neither folder.
 */
namespace Vandor.Generator;

static class ProtocolGenerator
{
    public static int Run(string schemaFolder, string outputFolder) => 0;
}
