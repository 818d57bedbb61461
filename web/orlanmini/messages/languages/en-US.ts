export { PAGE_MESSAGES_EN_US as default } from '../dictionaries';
