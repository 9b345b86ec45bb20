declare module 'espeak-ng' {
  interface Program {
    FS: {
      writeFile(name: string, content: string): void;
      readFile(name: string): Uint8Array;
    };
  }

  /** Runs the command-line program once, with a file system of its own. */
  export default function run(options: {
    thisProgram: string;
    arguments: string[];
    preRun: ((program: Program) => void)[];
  }): Promise<Program>;
}
