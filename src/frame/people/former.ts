/** Somebody who has left, as pick lists name him. */
export const asFormer = <One extends { name: string }>(user: One): One => ({
  ...user,
  name: `${user.name} (has left)`,
})
