export { PAGE_MESSAGES_KO_KR as default } from '../dictionaries';
