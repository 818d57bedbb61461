export { PAGE_MESSAGES_ZH_CN as default } from '../dictionaries';
