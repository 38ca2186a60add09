/*
 * Describes the employee form as data: tabs hold sections, and sections hold fields. The `value`
 * of a field is the key in `EmployeeForm` that it edits, not always the key in the server's
 * record: `branch_id` is filled from `branch` by `employeeForm`. The small helpers run once, when
 * the module loads, and their results become part of the constant `formTabs`. The modes of a field
 * have to agree with `employee-body`, which decides what is sent for a new and for a changed
 * employee.
 */
import type { Component } from 'vue'
import { AreaAdd, LocationAdd, RouteAdd, TeamAdd } from '@/masters/places/place-masters'
import { CategoryAdd } from '@/masters/definitions/category'
import { Channel } from '@/masters/definitions/channel'
import { Designation } from '@/masters/definitions/designation'
import { RegionAdd } from '@/masters/definitions/region'
import { SubchannelAdd } from '@/masters/definitions/subchannel'
import { emailRule } from './email-rule'
import type { EmployeeForm } from './employee-form'
import type { Field, FieldPlace, FormTab } from './field-kinds'
import type { FormMode } from './mandatory'

/**
 * Builds a field of kind "text". `more` adds what a field needs beyond its key and label:
 * `text('email', 'Email', { rule: emailRule })` gives the kind, value and label plus the rule. The
 * type of `value` rejects a misspelt key, but it accepts keys of lists, switches and ids as well,
 * so the caller has to pick one that holds a string. Latitude and longitude qualify because the
 * form keeps them as strings until `employeeBody` checks that they are numbers.
 */
const text = (value: keyof EmployeeForm, label: string, more: Partial<FieldPlace> = {}): Field => ({
  kind: 'text',
  value,
  label,
  ...more,
})

/** Modes for fields that a new employee does not have, such as the areas, which follow from the routes. */
const STORED: readonly FormMode[] = ['edit', 'view']

/**
 * Modes in which values are entered, for a switch that has no use when the employee is just
 * viewed. Other fields list their modes in place, and these follow from what is saved. `refno` has
 * "add" and "view" because `employeeBody` takes it out and `newEmployee` alone puts it back, so a
 * change made in "edit" would be lost. `fills_position` and `tbd_id` are likewise used by
 * `newEmployee` alone, while `tbd` is not offered in "add" because a new employee is saved with
 * false.
 */
const INPUT: readonly FormMode[] = ['add', 'edit']

/**
 * Returns an object with the single key `quickAdd`, meant to be spread into a field, so that the
 * field gains the form with which a missing record can be added. The event names are passed in
 * because they follow no common pattern and cannot be derived from `adds`: "closeDes" for
 * Designation, but "closesub" for Sub Channel. Team, Route, Area and Location give no
 * `savedEvent`. The key then still exists with the value undefined, so code that reads it has to
 * test the value and not the presence of the key.
 */
const quickAdd = (form: Component, adds: string, code: string, closeEvent: string, savedEvent?: string) => ({
  quickAdd: { form, adds, code, closeEvent, savedEvent },
})

/**
 * These words are the stored values of `week_off` as well as the choices, so changing one would
 * leave saved days without a matching choice. None may contain a comma followed by a space:
 * `employeeForm` splits a saved string there, and `changedEmployee` joins the days with the same
 * separator. "Saturday, Sunday" becomes two entries, and adding Monday gives "Saturday, Sunday,
 * Monday". Neither function sorts the days, so their order in the form is the order that is saved.
 */
const WEEK = ['Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday', 'Sunday']
/**
 * Stored as they are written here. The field has no `multiple`, so unlike `week_off` it holds one
 * string, or null when nothing is chosen. `employeeForm` turns an empty stored value into null but
 * does not change case or spacing, so a saved "o+" would stay "o+" and match none of these words.
 */
const BLOOD_GROUPS = ['A+', 'A-', 'B+', 'B-', 'AB+', 'AB-', 'O+', 'O-']

/**
 * All fields of the form, by tab and section. Two settings have misleading names: "gender" is for the blood
 * group, and "blood_group" for the regions.
 */
export const formTabs: readonly FormTab[] = [
  {
    key: 'other',
    title: 'Employment',
    sections: [
      {
        title: 'Employee',
        fields: [
          text('name', 'Employee Name'),
          text('last_name', 'Last Name'),
          text('empno', 'Employee No'),
          text('email', 'Email', { rule: emailRule }),
          { kind: 'phones', value: 'mobile', label: 'Mobile No' },
          text('refno', 'Reference No', { modes: ['add', 'view'] }),
          { kind: 'date', value: 'doj', label: 'Date of Joining', setting: 'date_of_joining' },
          { kind: 'picture', value: 'profile_pic', label: 'Profile Picture' },
        ],
      },
      {
        title: 'Place in the organisation',
        fields: [
          { kind: 'record', value: 'branch_id', label: 'Branch', list: 'branches' },
          { kind: 'record', value: 'department_id', label: 'Department', list: 'departments' },
          { kind: 'record', value: 'subdepartment_id', label: 'Sub Department', list: 'subdepartments' },
          {
            kind: 'record',
            value: 'designation_id',
            label: 'Designation',
            list: 'designations',
            ...quickAdd(Designation, 'Designation', 'SCN_DESIGNATION', 'closeDes', 'savedDes'),
          },
          {
            kind: 'records',
            value: 'region',
            label: 'Region',
            list: 'regions',
            setting: 'blood_group',
            ...quickAdd(RegionAdd, 'Region', 'SCN_REGION', 'closeregion', 'savedReg'),
          },
          {
            kind: 'records',
            value: 'channel',
            label: 'Channel/Division',
            list: 'channels',
            setting: 'channel_division',
            ...quickAdd(Channel, 'Channel', 'SCN_CHANNEL', 'closechannel', 'savedChannel'),
          },
          {
            kind: 'records',
            value: 'sub_channels',
            label: 'Sub Channel/Sub Division',
            list: 'subchannels',
            setting: 'sub_channel_division',
            ...quickAdd(SubchannelAdd, 'Sub Channel', 'SCN_SUB_CHANNEL', 'closesub', 'saveSubchannel'),
          },
          {
            kind: 'record',
            value: 'category_id',
            label: 'Category',
            list: 'categories',
            setting: 'category_product',
            ...quickAdd(CategoryAdd, 'Category', 'SCN_CATEGORY', 'closecat', 'saveCat'),
          },
          { kind: 'stores', value: 'store_master', label: 'Stores' },
        ],
      },
      {
        title: 'Reporting line',
        fields: [
          { kind: 'person', value: 'reporting_to', label: 'Reporting To' },
          { kind: 'date', value: 'effectivefrom', label: 'Effective From', setting: 'effective_from' },
          { kind: 'appraisers', value: 'appraisers', label: 'Appraisers' },
          { kind: 'person', value: 'reviewer', label: 'Reviewer' },
          {
            kind: 'switch',
            value: 'tbd',
            label: 'To be decided (TBD)',
            setting: 'to_be_desided',
            modes: STORED,
          },
          {
            kind: 'switch',
            value: 'fills_position',
            label: 'Takes over a TBD position',
            setting: 'to_be_desided',
            modes: ['add'],
          },
          {
            kind: 'record',
            value: 'tbd_id',
            label: 'To be replaced for',
            list: 'positions',
            setting: 'to_be_replaced_for',
            modes: ['add'],
            after: 'fills_position',
          },
        ],
      },
    ],
  },
  {
    key: 'personal',
    title: 'Personal',
    sections: [
      {
        title: 'Person',
        fields: [
          { kind: 'date', value: 'dob', label: 'Date of Birth', setting: 'birth_date' },
          {
            kind: 'words',
            value: 'gender',
            label: 'Gender',
            words: ['Female', 'Male', 'Other'],
            setting: 'gender_flag',
          },
          {
            kind: 'words',
            value: 'blood_group',
            label: 'Blood Group',
            words: BLOOD_GROUPS,
            setting: 'gender',
          },
          text('qualification', 'Qualification', { setting: 'qualification' }),
          text('personal_mobile', 'Personal Contact No', { setting: 'personal_contact_no' }),
          text('emergency_contact', 'Emergency Contact No', { setting: 'emergency_contact_no' }),
        ],
      },
      {
        title: 'Home address',
        fields: [
          text('street1', 'Address Line 1', { setting: 'address_line' }),
          text('street2', 'Address Line 2', { setting: 'address_line' }),
          text('residential_area', 'Residential Area', { setting: 'residential_area' }),
          { kind: 'record', value: 'country', label: 'Country', list: 'countries' },
          { kind: 'record', value: 'state', label: 'State', list: 'states' },
          { kind: 'record', value: 'city', label: 'City', list: 'cities' },
        ],
      },
      {
        title: 'At work',
        fields: [
          {
            kind: 'words',
            value: 'week_off',
            label: 'Week Off',
            words: WEEK,
            multiple: true,
            setting: 'week_off',
          },
          text('safety_shoe_size', 'Safety Shoe Size', { setting: 'safety_shoe_size' }),
          { kind: 'switch', value: 'has_two_weeler', label: 'Has a two-wheeler', setting: 'has_two_wheeler' },
        ],
      },
      {
        title: 'Social media',
        folded: true,
        fields: [
          text('facebook_link', 'Facebook'),
          text('instagram_link', 'Instagram'),
          text('twitter_link', 'Twitter'),
          text('pinterest_link', 'Pinterest'),
        ],
      },
    ],
  },
  {
    key: 'field',
    title: 'Field work',
    product: 'MIROVANE_FMS',
    sections: [
      {
        title: 'Routes',
        fields: [
          {
            kind: 'records',
            value: 'team_id',
            label: 'Team',
            list: 'teams',
            setting: 'team_master',
            ...quickAdd(TeamAdd, 'Team', 'SCN_FMS_TEAM', 'closeteam'),
          },
          {
            kind: 'records',
            value: 'route_id',
            label: 'Route',
            list: 'routes',
            setting: 'route_master',
            ...quickAdd(RouteAdd, 'Route', 'SCN_FMS_ROUTE', 'closeroute'),
          },
          {
            kind: 'records',
            value: 'area_id',
            label: 'Area',
            list: 'areas',
            setting: 'area_master',
            modes: STORED,
            ...quickAdd(AreaAdd, 'Area', 'SCN_FMS_AREA', 'closearea'),
          },
          {
            kind: 'records',
            value: 'location',
            label: 'Location',
            list: 'locations',
            setting: 'location_master',
            modes: STORED,
            ...quickAdd(LocationAdd, 'Location', 'SCN_FMS_LOCATION', 'closelocation'),
          },
          { kind: 'records', value: 'secondary_branch', label: 'Secondary Branch', list: 'branches' },
          { kind: 'records', value: 'secondary_route', label: 'Secondary Route', list: 'secondaryRoutes' },
        ],
      },
      {
        title: 'Work position',
        fields: [
          { kind: 'switch', value: 'auto_position', label: 'Use the position of this device', modes: INPUT },
          text('latitude', 'Latitude'),
          text('longitude', 'Longitude'),
          text('address', 'Address of the work position'),
          { kind: 'switch', value: 'primary_work_location', label: 'Primary work location' },
        ],
      },
    ],
  },
]
