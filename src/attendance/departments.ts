/** The departments of the company, each followed by those that belong to it. */
export interface Department {
  NodeId: string | number;
  NodeText: string;
  /** How far down in the tree it stands. */
  NodeDeep: number;
}

export interface DepartmentRow extends Department {
  /** Its place in the whole tree. */
  place: number;
  isBranch: boolean;
  isOpen: boolean;
}

/** The rows to see: a department is there while all those above it are open. */
export function shownDepartments(all: Department[], open: readonly number[]): DepartmentRow[] {
  let closed = Infinity;
  return all.flatMap((department, place) => {
    const { NodeDeep } = department;
    if (NodeDeep > closed) return [];
    const isBranch = (all[place + 1]?.NodeDeep ?? -1) > NodeDeep;
    const isOpen = open.includes(place);
    closed = isBranch && !isOpen ? NodeDeep : Infinity;
    return [{ ...department, place, isBranch, isOpen }];
  });
}
