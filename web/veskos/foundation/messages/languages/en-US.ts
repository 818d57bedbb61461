export { EN_MESSAGES as default } from '../dictionaries';
