import { mdiFormatListCheckbox } from '@mdi/js'
import type { Component } from 'vue'

/** What the landing can show; each view loads when it is opened first. The lists are the landing itself. */
export const landingViews: { value: string; text: string; icon: string; component?: Component }[] = [
  { value: 'lists', text: 'Lists', icon: mdiFormatListCheckbox },
]
