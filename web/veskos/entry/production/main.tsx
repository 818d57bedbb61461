import { showChildPage } from '../childPage/showChildPage';

/** The page of the ageing test tool. */
void showChildPage({ titleId: 'age-tools-login-title' });
