import { showChildPage } from '../childPage/showChildPage';

/** The page of the smart screen. */
void showChildPage({ titleId: 'dorazi-control' });
