import 'vuetify/styles/layers'
import 'vuetify/styles/core'
import './look.css'
import './print.css'
import { createVuetify } from 'vuetify'
import { VProgressLinear } from 'vuetify/components/VProgressLinear'
import { aliases, mdi } from 'vuetify/iconsets/mdi-svg'
import { findText } from '../fields/find-text'

/** Names the loading bars of cards and fields for screen readers, which Vuetify does not do. */
Object.assign(VProgressLinear, {
  mounted(this: { $el: Element }) {
    if (!this.$el.hasAttribute('aria-label')) this.$el.setAttribute('aria-label', 'Loading')
  },
})

const field = {
  variant: 'outlined',
  density: 'compact',
  color: 'primary',
  hideDetails: 'auto',
  // Keeps browsers from filling in the user's own address: Chromium ignores "off" in address fields.
  // `form-history.ts` relies on this value.
  autocomplete: 'none',
} as const

/** Opens lists at once. During an animation, they would ignore the arrow keys and Enter. */
const transition = { css: false }

/** Lists fit above or below their field, so that they never cover it. */
const list = {
  ...field,
  menuProps: { maxHeight: 'min(310px, 50dvh - 36px)' },
  transition,
  VMenu: { transition },
}

/** Creates Vuetify with the colours and the default props of all controls. Screens do not add their own. */
export const createLook = () =>
  createVuetify({
    theme: {
      defaultTheme: 'mirovane',
      themes: {
        mirovane: {
          dark: false,
          colors: {
            background: '#F5F7FA',
            surface: '#FFFFFF',
            'on-background': '#1A2433',
            'on-surface': '#1A2433',
            primary: '#1D5FD1',
            secondary: '#0E7C86',
            error: '#C62F3A',
            success: '#1A7F45',
            warning: '#A05F00',
            info: '#1D5FD1',
            menu: '#0F1B2D',
            'on-menu': '#FFFFFF',
          },
          variables: {
            'border-color': '#1A2433',
            'border-opacity': 0.1,
            'high-emphasis-opacity': 1,
            'medium-emphasis-opacity': 0.66,
          },
        },
      },
    },
    display: { mobileBreakpoint: 960, thresholds: { sm: 577 } },
    icons: { defaultSet: 'mdi', aliases, sets: { mdi } },
    defaults: {
      // Half a date or email address is not an error yet, so fields are checked when the user leaves them.
      VForm: { validateOn: 'invalid-input' },
      VTextField: field,
      VTextarea: { ...field, autoGrow: true, rows: 3 },
      VSelect: list,
      VAutocomplete: { ...list, autoSelectFirst: true, filteredOrder: 'prefix', customFilter: findText },
      VCombobox: list,
      VFileInput: field,
      VNumberInput: { ...field, controlVariant: 'hidden' },
      VCheckbox: { density: 'compact', color: 'primary', hideDetails: 'auto' },
      VRadioGroup: { density: 'compact', color: 'primary', hideDetails: 'auto' },
      VSwitch: { density: 'compact', color: 'primary', hideDetails: 'auto', inset: true },
      VBtn: { variant: 'text', rounded: 'md' },
      VCard: { flat: true, border: true, rounded: 'lg' },
      VExpansionPanels: { variant: 'accordion', flat: true, rounded: ['lg', 8], gap: 16 },
      VDialog: {
        // Screens open their dialogs themselves. The activator only gets the focus back.
        openOnClick: false,
        scrollable: true,
        zIndex: 200,
        // Vuetify's own transition hides the content at first, and a hidden button cannot take the focus.
        transition: 'dialog-transition',
        VCard: { border: false },
      },
      VList: { prependGap: 12 },
      // A pick list opens with a dozen entries. By default it would draw some sixty before it measures them.
      VMenu: { VVirtualScroll: { itemHeight: 44, height: 12 * 44 } },
      VTabs: { color: 'primary', density: 'compact' },
      VTooltip: { openDelay: 300, location: 'bottom' },
      VChip: { size: 'small', variant: 'tonal' },
    },
  })
