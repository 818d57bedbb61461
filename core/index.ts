export * as back from './back/registry';
export * as log from './log';
export { init } from './log';
export * as production from './production';
export * as tool from './tool/index';
