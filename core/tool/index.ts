export * from './commandLine';
export * from './consoleScreens';
export * from './folderContents';
export * from './formatBytes';
export * from './network';
export * from './validateFileType';
export * from './windowOptions';
export * from './writeLogFile';
