let runtimeAppName: string | undefined;

export function setRuntimeArgv(appName: string): void {
  runtimeAppName = appName;
}

/** The name of the application that this process runs. */
export const getRuntimeArgv = () => runtimeAppName;
