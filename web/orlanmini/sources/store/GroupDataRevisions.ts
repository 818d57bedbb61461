/**
 * Counts the changes of groups and their sources. By these numbers the list with two columns builds its rows anew, and
 * both lists keep their place.
 */
export class GroupDataRevisions {
  private groupDataRevision = 0;
  private onGroupDataRevision?: (revision: number) => void;

  setOnGroupDataRevision(callback?: (revision: number) => void): void {
    this.onGroupDataRevision = callback;
  }

  setOnFlatDataRevision(callback?: (revision: number) => void): void {
    this.setOnGroupDataRevision(callback);
  }

  getGroupDataRevision(): number {
    return this.groupDataRevision;
  }

  getFlatDataRevision(): number {
    return this.groupDataRevision;
  }

  bump(isChanged = true): void {
    if (!isChanged) return;
    this.groupDataRevision += 1;
    this.onGroupDataRevision?.(this.groupDataRevision);
  }

  bumpFlatData(): void {
    this.bump();
  }
}
