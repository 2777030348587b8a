namespace Vandor.Protocol { static class Placeholder; }
