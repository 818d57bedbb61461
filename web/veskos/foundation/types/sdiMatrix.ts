import type { SdiMatrixSourceType } from '../enums/interface';

/** What an SDI output of the matrix can show. The id is that of an interface, a screen or a picture. */
export interface SdiMatrixSource {
  sourceId: number;
  sourceType: SdiMatrixSourceType;
  sourceName: string;
}

/** Sources of one kind. A group without entries is a source by itself. */
export interface SdiMatrixSourceGroup extends SdiMatrixSource {
  sourceInfo: SdiMatrixSource[];
}

/** What one output shows. */
export interface SdiMatrixOutput extends Pick<SdiMatrixSource, 'sourceId' | 'sourceType'> {
  interfaceId: number;
}
