export { ZH_CN_MESSAGES as default } from '../dictionaries';
