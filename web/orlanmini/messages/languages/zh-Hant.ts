export { PAGE_MESSAGES_ZH_HANT as default } from '../dictionaries';
