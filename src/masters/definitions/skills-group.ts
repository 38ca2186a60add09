/*
 * Describes the master of skills groups, with one name field for both forms and two further add
 * links that lead to the skills screens. Both forms need a name that is more than spaces before
 * they are ready.
 */
import { path } from '@/kit/requests/path'
import { column, form, text } from '@/frame/masters/definition'
import { organisationMaster, sameName } from '@/frame/masters/groups/organisation-master'
import { organisationScreens } from './screens'

const fields = [text('name', 'skillsgroup Name', { placeholder: 'skillsgroup Name' })]

export const skillsGroup = organisationMaster({
  title: 'Skills groups',
  one: 'skills group',
  table: 'skillsgroup',
  activityFallback: true,
  ...organisationScreens.skillsGroup,
  columns: [column('Skills group', 'name')],
  moreAdds: [
    { text: 'Add skills', path: '/skills/add' },
    { text: 'Add skills by type', path: '/skills_by_type/add' },
  ],
  add: form({
    heading: 'Add skillsgroup',
    fields,
    ready: ({ name }) => name.trim() !== '',
    check: sameName('validate_skills_group'),
    taken: 'Skillsgroup already exists',
    record: ({ name }, { entity, user }) => ({ name, entity, created_by_id: user }),
  }),
  edit: form({
    heading: 'Edit Skills Group',
    fields,
    ready: ({ name }) => name.trim() !== '',
    // The order is name, entity, id, with outer spaces removed first: Welding with id 4 in entity
    // 1 gives `validate_skills_group_edit/Welding/1/4`.
    check: ({ name }, { id, entity }) => path`validate_skills_group_edit/${name.trim()}/${entity}/${id}`,
    taken: 'Skillsgroup Already Exist',
    dropsTaken: true,
    // Updates carry a fixed `type_of_process` and the user who made the change; the entity is sent
    // on adding only.
    record: ({ name }, { user }) => ({ name, type_of_process: 'Skills', updated_by_id: user }),
  }),
})
