export { ZH_TW_MESSAGES as default } from '../dictionaries';
