/** Marks a user who has left, for pick lists. */
export const asFormer = <One extends { name: string }>(user: One): One => ({
  ...user,
  name: `${user.name} (has left)`,
})
